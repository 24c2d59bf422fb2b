export const DEFAULT_TEMPLATE_TYPE = 'Metro'
export const DEFAULT_THEME_TYPE = 'Default'
export const DEAULT_LOADING_BACKGROUND_COLOR = '#323232'

/** Marks that every written book carries in its `bookConfig`. */
export const PDFBASE_VERSION = '2025-07-22'
export const PDFBASE_VERSION_MAC = '1.8.22'
