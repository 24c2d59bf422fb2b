/** What a conversion task reports. The window reads the last record only; the others name the step in the log. */
export const ERROR_CONVERT_MSG = {
  转换取消: 'cancel',
  转换失败: 'CONVERT: FAIL TO CONVERT!',
  读取转换结果失败: 'CONVERT: FAIL TO READ CONVERT RESULT!',
  读取链接目录等数据失败: 'CONVERT: FAIL TO READ LINK DATA!',
  解析链接失败: 'CONVERT: FAIL TO PARSE LINK FROM PDF!',
  解析搜索文本失败: 'CONVERT: FAIL TO PARSE TEXT FROM PDF!',
  解析目录失败: 'CONVERT: FAIL TO PARSE CATALOG FROM PDF!',
  读取链接失败: 'CONVERT: FAIL TO READ LINK FROM PDF!',
  读取搜索文本失败: 'CONVERT: FAIL TO READ TEXT FROM PDF!',
  读取目录失败: 'CONVERT: FAIL TO READ CATALOG FROM PDF!',
  拷贝输出文件失败: 'CONVERT: FAIL TO COPY FILES!',
  合并PDF失败: 'CONVERT: FAIL TO MERGE PDF FILES!'
} as const

export const ERROR_CONVERT_STATUS = {
  转换失败: '-1',
  转换引擎错误: '-2',
  读取转换结果失败: '-3',
  拷贝输出文件失败: '-4',
  合并PDF失败: '-5'
} as const

export const ERROR_CONVERT_HDTEXT = {
  转换失败: 'CONVERT: FAIL TO USE HDTEXT!',
  HDText转换失败: 'CONVERT: FAIL TO USE HDTEXT CONVERT!',
  导出缩略图失败: 'CONVERT: FAIL TO USE HDTEXT TO GET THUMB IMAGES!',
  导出单页PDF失败: 'CONVERT: FAIL TO USE HDTEXT TO GET PDF FOR EACH PAGE!',
  PDF加密失败: 'CONVERT: FAIL TO ADD PASSWORD!',
  PDF压缩失败: 'CONVERT: FAIL TO ZIP PDF!'
} as const

export const ERROR_CONVERT_LIBRARY = {
  转换失败: 'CONVERT: FAIL TO USE LIBRARY!',
  Library转换失败: 'CONVERT: FAIL TO USE LIBRARY CONVERT!'
} as const

export const errorText = (error: unknown) => (error instanceof Error ? error.message : String(error))
