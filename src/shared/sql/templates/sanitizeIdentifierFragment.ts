/** The part of a name that can stand inside another one without quotes. */
export const sanitizeIdentifierFragment = (raw: string): string =>
  raw.replace(/[^A-Za-z0-9_]+/g, '_').replace(/^_+|_+$/g, '') || 'Object'
