export { getCopyright, getKeyForPageTest, startDecode, startEncode } from './bookConfigText'
export { buildIndex_Html, getBackgroundColor, replaceHTML, shouldImportPdfJs } from './buildIndex_Html'
export { extraFileName } from './extraFileName'
export type { IndexPageOptions } from './indexPageOptions'
export {
  extendBookConfigByLoadingConfig,
  formatBookConfig,
  getTrulyConfig,
  readConfigJs
} from './readConfigJs'
export { getLoadingConfigFormBookConfig, writeInConfigJs } from './writeInConfigJs'
