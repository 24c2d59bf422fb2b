/** The paths of the hosting service's interface, below its address. */
const fetchApi = () =>
  ({
    login: 'client/login/login.php',
    autoLogin: 'client/login/autoLogin.php',
    logout: 'client/login/logout.php',
    creatBook: 'client/book/creatBook.php',
    getUserBooks: 'client/book/getUserBooks.php',
    createTask: 'client/book/creatBook.php',
    checkFiles: 'client/fileLoad/checkFiles.php',
    startUpload: 'client/fileLoad/startUpload.php',
    startMultifileUpload: 'client/fileLoad/startMultifileUpload',
    endUpload: 'client/book/endEditBook.php',
    getVersion: 'client/other/getVersion.php',
    getUserInfo: 'client/user/getUserInfo',
    cancelUpload: 'client/book/cancelUpload.php',
    feedback: 'client/feedback/feedback',
    upload: 'fileLoad/upLoad.php',
    replace: 'client/book/updateBook.php',
    getVersionData: 'api/version/get-version-data'
  }) as const

export const appInterface = fetchApi()

/** Pages of the service for everybody. */
export const PUBLIC_PAGES = {
  register: 'register',
  changePassword: 'manage/changpassword',
  points: 'manage/paymentcenter/points',
  manageBooks: 'manage/managebooks'
} as const

/** Pages of one account: they take its token under `TOKEN_KEY` as their sign-in. */
export const ACCOUNT_PAGES = {
  buyPoints: 'center/buyPoints',
  buyVip: 'center/buyVip',
  books: 'center/managebooks/',
  account: 'center/accountinfo/',
  bookcases: 'manage/mybookcases/',
  bookcaseFiles: 'manage/mybookcases/files/'
} as const

export const TOKEN_KEY = 'cfg_id'

/** The script for visit statistics, on the host that serves the books. */
export const VISIT_SCRIPT = '/js/visitinfo.js'
