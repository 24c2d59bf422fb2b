export { addSystemSettingListener } from './addSystemSettingListener'
export { initSystemPath } from './preferences'
