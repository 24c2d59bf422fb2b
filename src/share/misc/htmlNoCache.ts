/** What a page carries to be loaded fresh each time; the publish dialog shows it too. */
export const HTML_NOCACHE_META = `<meta http-equiv="Cache-Control" content="no-cache, no-store, must-revalidate" />
<meta http-equiv="Pragma" content="no-cache" />
<meta http-equiv="Expires" content="0" />`
