const CLOSERS = new Map([
  ['[', ']'],
  ['"', '"'],
  ['`', '`'],
])

/** The name inside its quotes; one that is still being typed may lack the closing quote. */
export const unquoteSqlIdentifier = (raw: string): string => {
  const text = raw.trim()
  const closer = CLOSERS.get(text.charAt(0))
  if (!closer) return text
  const isClosed = text.length > 1 && text.endsWith(closer)
  return isClosed ? text.slice(1, -1).replaceAll(closer + closer, closer) : text.slice(1)
}
