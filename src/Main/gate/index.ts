export { admitFiles } from './admitFiles.ts'
export { admitRecord, admitSettings } from './admitRecord.ts'
