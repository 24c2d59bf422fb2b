/** Items made from the user's files. A file that the browser can't show never gets into the book. */
import type { Extent } from '@share/drawing/fitPage.ts'
import { loadPicture } from './painting/pictures.ts'
import { upload } from './requests.ts'
import { t } from './texts.ts'
import { newPicture, newSound, newVideo, type NewItem } from './work/newItems.ts'

export type FileKind = 'picture' | 'video' | 'audio'

/** What readers' browsers can be relied on to show. */
export const ACCEPTED: Record<FileKind, string> = {
  picture: '.png,.jpg,.jpeg,.gif,.webp,.svg',
  video: '.mp4,.webm',
  audio: '.mp3,.m4a,.ogg,.wav'
}

/** For a drawing that names no size, or a film without pictures. */
const USUAL_SHAPE = { width: 16, height: 9 }

export async function itemFromFile(kind: FileKind, file: File, page: Extent): Promise<NewItem> {
  const address = URL.createObjectURL(file)
  const own = await (kind === 'picture' ? loadPicture(address) : loadMedia(address))
    .catch(() => Promise.reject(new Error(t('unknownFormat'))))
    .finally(() => URL.revokeObjectURL(address))
  const src = await upload(file)
  if (kind === 'audio') return newSound(page, src)
  return (kind === 'picture' ? newPicture : newVideo)(page, src, own.width && own.height ? own : USUAL_SHAPE)
}

function loadMedia(address: string): Promise<Extent> {
  const player = document.createElement('video')
  return new Promise((resolve, reject) => {
    player.onloadedmetadata = () => resolve({ width: player.videoWidth, height: player.videoHeight })
    player.onerror = reject
    player.src = address
  })
}
