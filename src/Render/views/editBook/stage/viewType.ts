/** The form in which the preview shows the book: in a browser window, on a phone or on a tablet. */
export type ViewType = 'PC' | 'PHONE' | 'PAD'
