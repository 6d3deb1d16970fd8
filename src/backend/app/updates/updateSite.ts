/** A reserved domain until there is a web site, so that no stranger answers. */
const SITE = 'https://tessarel.example'

export const UPDATE_MANIFEST_URL = `${SITE}/downloads/latest.json`
export const DOWNLOAD_PAGE_URL = `${SITE}/downloads`
