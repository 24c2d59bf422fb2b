import { isFramed } from '../dom.ts'

/** What an embedded book opens by itself takes no keys that are meant for the page around it. */
export const mayTakeFocus = () => !isFramed || document.hasFocus()
