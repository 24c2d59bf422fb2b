/** Items made from the user's files. A file that the browser can't show never gets onto a page. */
import type { Extent } from '@share/drawing/fitPage.ts'
import { itemFile, loadPicture } from './painting/pictures.ts'
import { addPickedFile, pickFile } from './requests.ts'
import { t } from './texts.ts'
import { newPicture, newSound, newVideo, type NewItem } from './work/newItems.ts'

export type FileKind = 'picture' | 'video' | 'audio'

/** What readers' browsers can be relied on to show. */
const ACCEPTED: Record<FileKind, string[]> = {
  picture: ['png', 'jpg', 'jpeg', 'gif', 'webp', 'svg'],
  video: ['mp4', 'webm'],
  audio: ['mp3', 'm4a', 'ogg', 'wav']
}

/** For a drawing that names no size. */
const USUAL_SHAPE = { width: 16, height: 9 }

let isPicking = false

/** Whether the user has chosen a file. The file window keeps no second click away, so it stays the only one. */
export async function pickFileOf(kind: FileKind): Promise<boolean> {
  if (isPicking) return false
  isPicking = true
  return pickFile({ title: t(kind), extensions: ACCEPTED[kind] }).finally(() => (isPicking = false))
}

export async function itemFromPickedFile(kind: FileKind, page: Extent): Promise<NewItem> {
  const src = await addPickedFile()
  const own = await (kind === 'picture' ? loadPicture(itemFile(src)) : loadMedia(itemFile(src))).catch(
    () => undefined
  )
  const hasShape = own && own.width > 0 && own.height > 0
  // Of a film whose pictures it can't read, a browser would play the sound alone.
  if (!own || (kind === 'video' && !hasShape)) throw new Error(t('unknownFormat'))
  if (kind === 'audio') return newSound(page, src)
  return (kind === 'picture' ? newPicture : newVideo)(page, src, hasShape ? own : USUAL_SHAPE)
}

function loadMedia(address: string): Promise<Extent> {
  const player = document.createElement('video')
  return new Promise((resolve, reject) => {
    player.onloadedmetadata = () => resolve({ width: player.videoWidth, height: player.videoHeight })
    player.onerror = reject
    player.src = address
  })
}
