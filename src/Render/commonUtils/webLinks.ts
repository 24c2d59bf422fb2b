import { ACCOUNT_SITE, HELP_SITE, MAKER_SITE } from '@share/misc/makerSite.ts'

const BASE = {
  helpCenter: `${MAKER_SITE}/support/list-folionix`,
  helpManual: `${MAKER_SITE}/folionix/user-manual.pdf`,
  aboutUs: `${MAKER_SITE}/company.html`,
  homePage: MAKER_SITE,
  commonProblem: `${MAKER_SITE}/support/list-folionix`,
  checkForUpdate: `${MAKER_SITE}/update/pagevane`,
  contactUs: `${MAKER_SITE}/contact.html`,
  moreEngine: `${MAKER_SITE}/support/can-i-choose-more-text-to-speech-engines-to-record-and-read-the-text-in-the-flipbook.htm`,
  tutorials: `${MAKER_SITE}/support/how-to-embed-flipbooks-into-your-home-webpage.htm`,
  ticket: `${MAKER_SITE}/ticket/`,
  // The share dialog adds the book's address and title to these.
  sharefacebook: 'https://www.facebook.com/sharer.php',
  sharegoogle: 'https://www.google.com/bookmarks/mark',
  sharelinkedin: 'https://www.linkedin.com/sharing/share-offsite/',
  sharetwitter: 'https://twitter.com/home',
  shareqq: 'https://connect.qq.com/widget/shareqq/index.html',
  sharewb: 'https://service.weibo.com/share/share.php',
  shareqqspace: 'https://sns.qzone.qq.com/cgi-bin/qzshare/cgi_qzshare_onekey',
  userLogin: `${ACCOUNT_SITE}/index.php`,
  download: `${MAKER_SITE}/pagevane/`,
  reportHref: `${MAKER_SITE}/support/how-do-i-report-an-issue-or-feedback-in-pagevane.htm`,
  wordPressHref: `${MAKER_SITE}/support/how-do-i-embed-the-flipbook-in-a-wordpress-site.htm`,
  sharetHref: `${MAKER_SITE}/support/how-do-i-share-flipbooks-via-email.htm`,
  whatsNew: `${MAKER_SITE}/pagevane-update/`,
  moreHref: `${MAKER_SITE}/support/list-folionix`,
  fixHref: `${HELP_SITE}/docs/how-to-fix-software-and-file-opening-issues/`
}

export type WebLinks = typeof BASE

const PRO: Partial<WebLinks> = {
  helpCenter: `${MAKER_SITE}/support/list-pagevane`,
  helpManual: `${MAKER_SITE}/folionix-pro/user-manual.pdf`,
  commonProblem: `${MAKER_SITE}/support/list-pagevane`,
  checkForUpdate: `${MAKER_SITE}/update/pagevane-pro`,
  download: `${MAKER_SITE}/pagevane-pro/`,
  whatsNew: `${MAKER_SITE}/pagevane-pro-update/`
}

/** The home page's questions, answered on the help site. */
const HELP_ARTICLES: Partial<WebLinks> = {
  reportHref: `${HELP_SITE}/docs/how-do-i-report-an-issue-or-feedback-in-pagevane/`,
  wordPressHref: `${HELP_SITE}/docs/how-do-i-embed-the-flipbook-on-a-wordpress-site/`,
  sharetHref: `${HELP_SITE}/docs/how-do-i-share-flipbooks-via-email/`,
  moreHref: HELP_SITE
}

/** The corporate edition has no manual and no update page of its own. */
const CORP: Partial<WebLinks> = {
  ...PRO,
  ...HELP_ARTICLES,
  download: `${MAKER_SITE}/pagevane-corp/`,
  whatsNew: `${MAKER_SITE}/pagevane-corp-update/`
}

const EDITIONS: Record<string, Partial<WebLinks>> = {
  pro: { ...PRO, ...HELP_ARTICLES },
  proMac: PRO,
  corp: CORP,
  corpMac: CORP
}

/** The web pages that the edition's screens open in the system's browser. */
export const getVersionWebsite = (salt = APP_SALT): WebLinks => ({ ...BASE, ...EDITIONS[salt] })
