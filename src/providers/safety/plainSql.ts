import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { SqlPiece } from '@/shared/sql/tokenizer/sqlPieces'

const WORD_START = /^[A-Za-z_]/
/** MySQL has names such as `2024_sales`; everywhere else a word begins behind a number. */
const endsBeforeWord = (number: string, dialect: SqlDialect): boolean =>
  /^\.?\d/.test(number) && (dialect !== 'mysql' || !/^\d+$/.test(number))

/**
 * The same statement in plain characters that every reader understands alike. Comments become spaces, and a
 * space separates words that only the server would tell apart. The two writers write texts and names.
 */
export const writePlainSql = (
  pieces: SqlPiece[],
  dialect: SqlDialect,
  writeText: (content: string) => string,
  writeName: (piece: SqlPiece) => string,
): string => {
  const written = pieces.map((piece, index) => {
    if (piece.kind === 'comment') return ' '
    if (piece.kind === 'text') return writeText(piece.content)
    if (piece.kind === 'name') return writeName(piece)
    const next = pieces[index + 1]?.source ?? ''
    const isTwoHyphens = piece.source === '-' && next === '-'
    const isGlued = WORD_START.test(next) && endsBeforeWord(piece.source, dialect)
    return isTwoHyphens || isGlued ? `${piece.source} ` : piece.source
  })
  return written.join('')
}

/** A quoted name without the signs that mean something elsewhere. */
export const writeName = ({ source, content }: SqlPiece): string => {
  const open = source.charAt(0)
  return open + content.replace(/["'`[\]\\;\r\n]/g, '_') + (open === '[' ? ']' : open)
}

/** What the parser gets: its grammars know fewer quotes than the servers, and other rules for backslashes. */
export const writeForParser = (pieces: SqlPiece[], dialect: SqlDialect): string =>
  writePlainSql(
    pieces,
    dialect,
    (content) => `'${content.replace(/['\\]/g, ' ')}'`,
    (piece) => {
      const name = writeName(piece)
      return dialect === 'tsql' || dialect === 'mysql' ? name : `"${name.slice(1, -1)}"`
    },
  )
