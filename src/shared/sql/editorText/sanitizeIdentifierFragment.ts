/** A part of a new object's name, made from the name of another one. */
export const sanitizeIdentifierFragment = (raw: string): string =>
  raw.replace(/\W+/g, '_').replace(/^_+|_+$/g, '') || 'Object'
