import type { CatalogItem } from '@share/book/BookState.ts'
import { plainDigits } from '@share/tools/plainDigits.ts'

export type TargetKind = 'page' | 'url'

/** What stands in the form of an entry. A page that was proposed stays a number until it is typed over. */
export type EntryDraft = Pick<CatalogItem, 'caption' | 'page' | 'url'>

/** What has been entered decides; an empty form shows the kind that was last chosen. */
export const kindOf = ({ page, url }: EntryDraft, remembered: string): TargetKind =>
  page !== '' ? 'page' : url !== '' || remembered === 'url' ? 'url' : 'page'

export const leadingDigits = (text: string) => /^\d*/.exec(plainDigits(text))![0]

/** Why the form can't be taken; nothing when it can. */
export function complaintAbout(draft: EntryDraft, kind: TargetKind): string | undefined {
  const hasTarget = draft[kind] !== ''
  if (draft.caption === '')
    return hasTarget ? 'Please input catalog title' : 'Please input catalog information'
  if (!hasTarget) return kind === 'page' ? 'Please input page number' : 'Please input url'
}

/** The highest page so far. An entry that leads back is passed over with all below it. */
export function getInitPage(list: CatalogItem[], start: number): number {
  let highest = start
  for (const { page, children } of list) {
    if (Number(page) >= highest) highest = getInitPage(children ?? [], Number(page))
  }
  return highest
}
