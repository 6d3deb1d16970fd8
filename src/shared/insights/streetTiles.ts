/** The only foreign host that the page may contact, and only once the user has switched street tiles on. */
export const STREET_TILES_ORIGIN = 'https://tiles.openfreemap.org'

export const STYLE_URL_LIGHT = `${STREET_TILES_ORIGIN}/styles/positron`
export const STYLE_URL_DARK = `${STREET_TILES_ORIGIN}/styles/dark`
