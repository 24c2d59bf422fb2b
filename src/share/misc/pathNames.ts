/** The last component of a path written with either separator. */
export const myBasename = (place = '') =>
  place.slice(Math.max(place.lastIndexOf('/'), place.lastIndexOf('\\')) + 1)

/** The path with forward slashes, whichever system it comes from. */
export const slash = (place: string) => place.replaceAll('\\', '/')

const withoutQuery = (text: string) => (text.includes('?') ? text.slice(0, text.lastIndexOf('?')) : text)

/** The lower-case extension without its dot; empty when the name has none. */
export function getPathSuffix(filePath: string): string {
  const name = myBasename(filePath)
  const dot = name.lastIndexOf('.')
  return dot < 0 ? '' : withoutQuery(name.slice(dot + 1)).toLowerCase()
}

/** The lower-case file name; without its extension it ends before the first dot. */
export function getPathFilename(filePath: string, includeExt = true): string {
  const name = withoutQuery(myBasename(filePath)).toLowerCase()
  return includeExt ? name : name.split('.')[0]
}
