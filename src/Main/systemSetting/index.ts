export { addSystemSettingListener } from './addSystemSettingListener.ts'
export { initSystemPath } from './preferences.ts'
