const stepTexts = (area: string) => ({
  images: `${area}: FAIL TO COPY INSERT BOOK IMAGES!`,
  mediaEditor: `${area}: FAIL TO MERGE EDITOR(new)!`,
  editor: `${area}: FAIL TO MERGE EDITOR(old)!`,
  copyPositions: `${area}: FAIL TO COPY POSITION FILE!`,
  updatePositions: `${area}: FAIL TO UPDATE POSITION FILE!`,
  texts: `${area}: FAIL TO UPDATE TEXT CONFIG FILE!`,
  config: `${area}: FAIL TO UPDATE CONFIG!`
})

export type StepTexts = ReturnType<typeof stepTexts>

export const ERROR_MERGE_MSG = { ...stepTexts('MERGE'), whole: 'MERGE: FAIL TO MERGE!' }
export const ERROR_REPLACE_MSG = { ...stepTexts('REPLACE'), whole: 'REPLACE: FAIL TO REPLACE!' }
export const ERROR_EXCHANGE_MSG = stepTexts('EXCHANGE')
export const ERROR_DELETE_PAGE_MSG = stepTexts('DELETE')
