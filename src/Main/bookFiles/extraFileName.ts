import { myBasename } from '@share/misc/pathNames.ts'

/** The file name in a path or web address. */
export function extraFileName(url: string): string {
  if (typeof url !== 'string') throw new TypeError('url参数必须是字符串')
  let place: string
  try {
    place = decodeURIComponent(url)
  } catch {
    return url
  }
  const query = place.lastIndexOf('?')
  if (query >= 0) place = place.slice(0, query)
  return myBasename(place)
}
