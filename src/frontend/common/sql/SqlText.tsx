import { highlightCode, tagHighlighter } from '@lezer/highlight'
import { useMemo } from 'react'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { PlainSql } from './PlainSql'
import { SQL_COLORS } from './sqlColors'
import { parserOf } from './sqlLanguage'

interface Piece {
  text: string
  look: (typeof SQL_COLORS)[number] | undefined
}

const highlighter = tagHighlighter(SQL_COLORS.map(({ tag }, index) => ({ tag, class: String(index) })))

const splitIntoPieces = (sql: string, dialect: SqlDialect): Piece[] => {
  const pieces: Piece[] = []
  const put = (text: string, classes = '') => {
    pieces.push({ text, look: classes ? SQL_COLORS[Number.parseInt(classes, 10)] : undefined })
  }
  highlightCode(sql, parserOf(dialect).parse(sql), highlighter, put, () => put('\n'))
  return pieces
}

interface SqlTextProps {
  sql: string
  dialect: SqlDialect
}

const ColoredSql = ({ sql, dialect }: SqlTextProps) =>
  useMemo(
    () =>
      splitIntoPieces(sql, dialect).map(({ text, look }, index) =>
        look ? (
          <span
            // biome-ignore lint/suspicious/noArrayIndexKey: a letter typed into a piece leaves those after it as they are
            key={index}
            style={{ color: look.color, fontWeight: look.fontWeight, fontStyle: look.fontStyle }}
          >
            {text}
          </span>
        ) : (
          text
        ),
      ),
    [sql, dialect],
  )

/** To colour more halts the page: a megabyte for seconds. */
const LONGEST_IN_COLOR = 30_000

/** SQL to read, in the colours of the editor. Goes into a `<pre>`. */
export const SqlText = ({ sql, dialect }: SqlTextProps) =>
  sql.length > LONGEST_IN_COLOR ? <PlainSql sql={sql} /> : <ColoredSql sql={sql} dialect={dialect} />
