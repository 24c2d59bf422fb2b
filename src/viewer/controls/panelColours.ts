import { isDark, translucent } from '../book/colours.ts'
import type { Settings } from '../book/Settings.ts'

/** The author's colours for panels and windows. The window that asks for a password needs them before the book opens. */
export function followPanelColours(settings: Settings) {
  const { style } = document.documentElement
  const keys = [
    'thumbnailColor',
    'thumbnailAlpha',
    'formBackgroundColor',
    'formBackgroundOpacity',
    'formFontColor'
  ]
  settings.follow(keys, () => {
    const panel = settings.colour('thumbnailColor') || '#333333'
    const form = settings.colour('formBackgroundColor') || '#3963a5'
    const text = settings.colour('formFontColor') || '#eeeeee'
    style.setProperty('--thumbnails', translucent(panel, settings.number('thumbnailAlpha', 70) / 100))
    style.setProperty('--form', translucent(form, settings.number('formBackgroundOpacity', 1)))
    style.setProperty('--form-text', text)
    style.setProperty('--form-scheme', isDark(form) ? 'dark' : 'light')
    style.setProperty('--field', isDark(form) ? 'rgba(0,0,0,.2)' : 'rgba(0,0,0,.06)')
    style.setProperty('--primary', isDark(form) ? '#ffffff' : text)
    style.setProperty('--primary-text', isDark(form) ? '#1b2230' : form)
    // The text's colour is chosen for the other background; on this one it must be readable too.
    const isReadable = isDark(panel) !== isDark(text)
    style.setProperty('--panel-text', isReadable ? text : isDark(panel) ? '#eeeeee' : '#1b2230')
  })
}
