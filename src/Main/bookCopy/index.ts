export { copyOver, linkOver, placeFolder, placeNamedFile, type CopyWay, type PlaceFile } from './copyFiles.ts'
export { formatProjectFile } from './formatProjectFile.ts'
export { lostPages, lostPictures } from './lostPictures.ts'
export { refuseLoss } from './refuseLoss.ts'
