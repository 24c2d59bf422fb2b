/** Only the program's own preview loads listenerChange.js, further down in the page. */
export async function isLivePreview(): Promise<boolean> {
  if (document.readyState === 'loading')
    await new Promise((resolve) => document.addEventListener('DOMContentLoaded', resolve))
  return Boolean(window.isLivePreview)
}
