import path from 'node:path'

const PICTURES = 'jpg jpeg jfif png apng gif webp avif bmp ico tif tiff svg'
const SOUND = 'mp3 m4a aac wav ogg oga opus flac wma'
const FILM = 'mp4 m4v webm mov ogv'
const OTHERS = 'lrc vtt srt pdf woff woff2 ttf otf'

const kinds = (...lists: string[]) =>
  new Set(lists.flatMap((list) => list.split(' ').map((end) => `.${end}`)))
const ofKind = (known: Set<string>) => (name: string) => known.has(path.extname(name).toLowerCase())

export const isPicture = ofKind(kinds(PICTURES))

/** What a book shows, plays or offers. */
export const isMedia = ofKind(kinds(PICTURES, SOUND, FILM, OTHERS))
