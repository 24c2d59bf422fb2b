/** What goes wrong while a book is copied for saving, publishing or upload, and during the upload itself. */
export const ERROR_UPLOAD_MSG = {
  复制图片失败: 'UPLOAD: FAIL TO COPY IMAGE FILE!',
  图片加密失败: 'UPLOAD: FAIL TO ENCODE IMAGE!',
  图片处理失败: 'UPLOAD: FALI TO HANDLE UPLOAD IMAGES!',
  生成封面图失败: 'UPLOAD: FAIL TO COPY SHOT IMAGE!',
  源PDF拷贝失败: 'UPLOAD: FAIL TO COPY ORIGIN PDF!',
  下载附件拷贝失败: 'UPLOAD: FAIL TO COPY ATTACHMENT FILES!',
  书本资源文件拷贝失败: 'UPLOAD: FAIL TO COPY RESOURCE FILES!',
  文本搜索文件拷贝失败: 'UPLOAD: FAIL TO COPY TEXT SEARCH FILES!',
  语音相关文件拷贝失败: 'UPLOAD: FAIL TO COPY VOICE FILES!',
  文件拷贝失败: 'UPLOAD: FAIL TO COPY FILE!',
  更新工程入口文件失败: 'UPLOAD: FAIL TO UPDATE INDEX FILE!',
  更新工程配置文件失败: 'UPLOAD: FAIL TO UPDATE BOOK CONFIG!',
  输出文字版HTML失败: 'UPLOAD: FAIL TO CREATE SEARCH TEXT HTML!',
  创建书本失败: 'UPLOAD: FAIL TO CREATE ONLINE BOOK!',
  替换书本失败: 'UPLOAD: FAIL TO REPLACE ONLINE BOOK!',
  上传文件列表扫描失败: 'UPLOAD: FAIL TO SCREEN!',
  上传任务不合法: 'UPLOAD: UPLOAD ILLEGAL!',
  获取书本链接失败: 'UPLOAD: FAIL TO GET BOOK LINK!',
  上传提前终止: 'cancel',
  取消上传失败: 'UPLOAD: FAIL TO CANCEL UPLOAD!',
  上传失败: 'UPLOAD: FAIL TO UPLOAD!',
  上传暂停: 'pause'
}

export const ERROR_UPLOAD_STATUS = { 上传失败: -1, 上传提前终止: -2 }
