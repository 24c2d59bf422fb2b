/** How the converter programs end. Only cSucc is a success; the names go into the failure's text. */
export enum PDFCallBack {
  cErrorNotKnow0 = 0,
  cErrorNotKnow = 1,
  cSucc = 2,
  cParamError = 3,
  cfileDownloadFailed = 4,
  cpdfPwdError = 5,
  cpdfLoadFailed = 6,
  cpdfBookmark = 7,
  cpdfLinks = 8,
  cpdfSearch = 9,
  cpdfOther = 10,
  cpdfTooMuchPage = 11,
  cpdfimportfailed = 12,
  cpdfimortexception = 13,
  cuploadS3 = 99,
  cotherRrror = 100,
  cconvertDocToPdf = 101
}
