/** A reserved domain until there is a web site, so that no stranger answers. */
export const SITE_NAME = 'tessarel.example'

export const DOWNLOAD_PAGE_URL = `https://${SITE_NAME}/downloads`
export const UPDATE_MANIFEST_URL = `${DOWNLOAD_PAGE_URL}/latest.json`
