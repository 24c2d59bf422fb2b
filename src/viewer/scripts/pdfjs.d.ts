/** The worker has no exports of use: loading it is what counts. */
declare module 'pdfjs-dist/legacy/build/pdf.worker.mjs'
