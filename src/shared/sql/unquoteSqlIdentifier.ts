import { CLOSING_QUOTES, isQuoteDelimiter } from './identifiers'

/** The name inside its quotes; one that is still being typed may lack the closing quote. */
export const unquoteSqlIdentifier = (raw: string): string => {
  const text = raw.trim()
  const delimiter = text.charAt(0)
  if (!isQuoteDelimiter(delimiter)) return text
  const closer = CLOSING_QUOTES[delimiter]
  const isClosed = text.length > 1 && text.endsWith(closer)
  return isClosed ? text.slice(1, -1).replaceAll(closer + closer, closer) : text.slice(1)
}
