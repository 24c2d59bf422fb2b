import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { sleep } from '@render/commonUtils/sleep.ts'
import { askYesOrNo } from '@render/components/questions/askYesOrNo.ts'

interface RunningUpload {
  /** Not once it is cancelled or whole: then only the service is still to be told. */
  isWanted: () => boolean
  cancel: () => void
  /** For as long as the user is asked. Gives what lets it go on. */
  pause?: () => () => void
}

/** Single uploads, and whole batches of them, that the end of the program would break off. */
const running = new Map<Promise<unknown>, RunningUpload>()

/** In milliseconds. The service may be what doesn't answer. */
const LONGEST_GOODBYE = 5000

export function noteUpload<T>(work: Promise<T>, upload: RunningUpload): Promise<T> {
  running.set(work, upload)
  const forget = () => running.delete(work)
  work.then(forget, forget)
  return work
}

export const mayCancelUpload = async () => (await askYesOrNo(i18n.t('v4_3_2.isCancelUpload'))) === 'confirm'

/**
 * Stands before the end of the program. Nothing is cancelled yet: the user may still stop at another question, and then
 * finds his upload paused.
 */
export async function mayEndUploads() {
  const wanted = [...running.values()].filter(({ isWanted }) => isWanted())
  if (!wanted.length) return true
  const paused = wanted.map(({ pause }) => pause?.())
  const isAgreed = await mayCancelUpload()
  if (!isAgreed) for (const goOn of paused) goOn?.()
  return isAgreed
}

/** Resolves when the service knows, so that it doesn't list the books as being uploaded for a day. */
export async function endUploads() {
  for (const { isWanted, cancel } of running.values()) if (isWanted()) cancel()
  await Promise.race([Promise.allSettled(running.keys()), sleep(LONGEST_GOODBYE)])
}
