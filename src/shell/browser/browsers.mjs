/** Programs that can draw the windows, the best first. Plain JavaScript, since the set-up reads it too. */
export const BROWSERS = [
  'chromium',
  'chromium-browser',
  'google-chrome-stable',
  'google-chrome',
  'microsoft-edge'
]
