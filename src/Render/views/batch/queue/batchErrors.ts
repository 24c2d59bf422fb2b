export const ERROR_BTACH_CONVERT_STATUS = { 取消批量导出: 0, 批量导出失败: -1, PDF格式不正确: -4 }

export const ERROR_BTACH_CONVERT_MSG = {
  取消批量导出: 'cancel',
  批量导出失败: 'BATCH CONVERT: BATCH CONVERT FAIL!'
}
