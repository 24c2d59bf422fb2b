export { admitFiles } from './admitFiles.ts'
export { admitRecord, admitSettings } from './admitRecord.ts'
export { publishedAttachment, removePrograms } from './publishable.ts'
export { isPage, rememberOwnPage } from './ownPages.ts'
