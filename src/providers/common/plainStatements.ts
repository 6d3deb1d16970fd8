import type { SqlDialect } from '@/shared/data/sqlDialect'

const PIECES = /--[^\n]*|\/\*[\s\S]*?\*\/|'[^']*'|"[^"]*"|\$(\w*)\$[\s\S]*?\$\1\$/g
/** MySQL runs the statements in its special comments, so these are kept. */
const MYSQL_PIECES =
  /(?:--\s|#)[^\n]*|\/\*(?!M?!)[\s\S]*?\*\/|'[^'\\]*(?:\\[\s\S][^'\\]*)*'|"[^"\\]*(?:\\[\s\S][^"\\]*)*"|`[^`]*`/g

const isName = (piece: string, dialect: SqlDialect): boolean =>
  piece.startsWith('`') || (piece.startsWith('"') && dialect !== 'mysql')

/**
 * The statements of a text in capitals, without comments and the content of texts, and with one space where there are
 * several. Made for dumps of many megabytes, which no tokenizer reads in time.
 */
export const writePlainStatements = (sql: string, dialect: SqlDialect): string =>
  sql
    .replace(dialect === 'mysql' ? MYSQL_PIECES : PIECES, (piece) => {
      if (isName(piece, dialect)) return piece.replaceAll(';', '')
      return /^['"$]/.test(piece) ? "''" : ' '
    })
    .replace(/\s{2,}|[\t\r\n]/g, ' ')
    .replace(/ ?; ?/g, '; ')
    .trim()
    .toUpperCase()
