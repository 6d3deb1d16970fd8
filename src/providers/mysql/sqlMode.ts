/** Comments and names between backticks read the same in every mode. */
const SAME_EVERYWHERE = /(?:--\s|#)[^\n]*|\/\*[\s\S]*?\*\/|`[^`]*`/.source

/** A choice for each character would be too much for the engine in a text of megabytes. */
const quoted = (quote: string, hasBackslashes: boolean): string =>
  hasBackslashes
    ? `${quote}[^${quote}\\\\]*(?:\\\\[\\s\\S][^${quote}\\\\]*)*${quote}`
    : `${quote}[^${quote}]*${quote}`

/**
 * Writes a text so that it means in the usual mode what the server reads in this one. Everything here that judges
 * texts knows only the usual mode.
 */
export const writeInUsualMode = (sql: string, sqlMode: string): string => {
  const readsNames = /\bANSI_QUOTES\b/.test(sqlMode)
  const readsBackslashes = !/\bNO_BACKSLASH_ESCAPES\b/.test(sqlMode)
  if (!readsNames && readsBackslashes) return sql
  const pieces = new RegExp(
    [SAME_EVERYWHERE, quoted("'", readsBackslashes), quoted('"', readsBackslashes && !readsNames)].join('|'),
    'g',
  )
  return sql.replace(pieces, (piece) => {
    if (readsNames && piece.startsWith('"')) return `\`${piece.slice(1, -1).replaceAll('`', '``')}\``
    return /^['"]/.test(piece) && !readsBackslashes ? piece.replaceAll('\\', '\\\\') : piece
  })
}
