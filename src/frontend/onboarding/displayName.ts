/** In UTF-16 units, in which a field limits what is typed. */
export const MAX_USER_DISPLAY_NAME_LENGTH = 40

const HALF_CHARACTER = /[\uD800-\uDBFF]$/

export const normalizeUserDisplayName = (raw = ''): string =>
  raw.replace(/\s+/g, ' ').trim().slice(0, MAX_USER_DISPLAY_NAME_LENGTH).replace(HALF_CHARACTER, '').trim()
