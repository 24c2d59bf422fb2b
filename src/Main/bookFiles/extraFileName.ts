import { myBasename } from '@share/misc/pathNames.ts'

/** The file name in a path or web address. */
export function extraFileName(url: string, withSuffix = true): string {
  if (typeof url !== 'string') throw new TypeError('url参数必须是字符串')
  let place: string
  try {
    place = decodeURIComponent(url)
  } catch {
    return url
  }
  const query = place.lastIndexOf('?')
  if (query >= 0) place = place.slice(0, query)
  const name = myBasename(place)
  const dot = name.lastIndexOf('.')
  return withSuffix || dot < 0 ? name : name.slice(0, dot)
}
