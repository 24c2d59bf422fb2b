import { expect, test } from 'vitest'
import { explainObstacles, findObstacle, type ImportTab, type Obstacles } from './startRule.ts'

const none: Obstacles = {
  noImages: false,
  badImageSize: false,
  notPdf: false,
  notTaken: false,
  isLocked: false,
  badRange: false,
  noPdfs: false,
  tooManyPages: false,
  tooLarge: false,
  noEngine: false
}

test.each<
  [ImportTab, (keyof Obstacles)[], keyof Obstacles | undefined, string | undefined, string | undefined]
>([
  ['pdf', [], undefined, undefined, undefined],
  ['pdf', ['notPdf', 'noEngine'], 'notPdf', 'fileImport.checkFour', 'file'],
  ['pdf', ['badRange', 'noEngine'], 'badRange', 'v2022_5_16.gs', 'engine'],
  ['pdf', ['badRange'], 'badRange', undefined, 'range'],
  ['pdf', ['isLocked'], 'isLocked', undefined, 'file'],
  ['pdf', ['noPdfs', 'noImages'], undefined, undefined, undefined],
  ['merge', ['noPdfs', 'noEngine'], 'noPdfs', 'v5_10_0.addMergePdfFisrt', undefined],
  ['merge', ['tooManyPages', 'noEngine'], 'tooManyPages', 'v2022_5_16.gs', undefined],
  ['merge', ['badRange'], 'badRange', undefined, 'range'],
  ['image', ['noImages', 'noEngine'], 'noImages', 'homePage.meg', undefined],
  ['image', ['badImageSize'], 'badImageSize', undefined, undefined]
])(
  'on the tab "%s" %j: %s stands in the way, the user reads %s and sees %s',
  (tab, given, first, text, section) => {
    const obstacles = { ...none, ...Object.fromEntries(given.map((name) => [name, true])) }
    expect(findObstacle(tab, obstacles)).toBe(first)
    const explanation = explainObstacles(tab, obstacles)
    expect(explanation?.text).toBe(text)
    expect(explanation?.section?.id).toBe(section)
  }
)
