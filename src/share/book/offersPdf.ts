import type { BookConfigProto } from './BookConfigProto.ts'
import { checkBooleanLike } from './checkBooleanLike.ts'

/** Whether readers may download the book's own PDF. */
export const offersPdf = ({ bookConfig, downloadconfig }: BookConfigProto) =>
  [
    bookConfig.DownloadButtonVisible,
    downloadconfig?.isDownloadProject,
    downloadconfig?.pdf?.isOriginPath
  ].every(checkBooleanLike)
