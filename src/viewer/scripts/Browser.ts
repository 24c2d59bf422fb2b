/** Browser.js: tells readers of browsers that are too old, in words that such browsers can still show. */
const canShowBooks =
  'CSSLayerBlockRule' in window && 'HTMLDialogElement' in window && 'findLastIndex' in Array.prototype

if (!canShowBooks) {
  const [language] = window.htmlConfig?.language || []
  const notice = document.createElement('p')
  notice.style.cssText =
    'position:fixed;inset:0;margin:0;padding:3em;background:#fff;color:#222;font:18px sans-serif'
  notice.textContent =
    (language && language.infNotSupportHtml5) || 'Please open this book in a newer browser.'
  document.body.appendChild(notice)
}
