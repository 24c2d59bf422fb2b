/** pdf.sandbox.js: where other PDF readers run the scripts of a PDF. Books never run them, so there is nothing to run in. */
window.pdfjsSandbox = null
