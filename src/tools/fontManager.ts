/** FontManager.exe <output.json>: writes the list of installed fonts. No file means failure. */
import { writeFileSync } from 'node:fs'
import { getAvailableFonts } from './native/fontmanager.ts'

getAvailableFonts((fonts) => {
  if (fonts.length) writeFileSync(process.argv[2], JSON.stringify(fonts))
  else process.exitCode = 1
})
