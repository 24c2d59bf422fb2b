/** What readers are told when a file of the book doesn't come. */
export const LOADING_FAILURE =
  location.protocol === 'file:'
    ? ({ key: 'buyErrorsOccur', english: 'Errors occur' } as const)
    : ({ key: 'phoneticErrorNetwork', english: 'Network error' } as const)
