export { addSystemSettingListener } from './addSystemSettingListener'
export {
  defaultUserPreferences,
  getSystemSetting,
  initSystemPath,
  isNeedAappdata,
  setSystemPath,
  setSystemSetting
} from './preferences'
