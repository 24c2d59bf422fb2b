import { recordError } from '@render/commonUtils/recordError.ts'

/** Uncaught errors of the page end in the program's log. */
export function listenWindowErr() {
  window.addEventListener('error', ({ message }) => {
    console.error('window onerror:', message)
    recordError('render catch:', 'error', message)
  })
}
