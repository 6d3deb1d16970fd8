import type { DuckDBConnection } from '@duckdb/node-api'
import { FEWEST_ADDED, isCalledTotal, isSum } from '@/providers/localFiles/totals'
import { readText } from '@/shared/columns/columnFormat'
import { judgeColumns } from '@/shared/columns/judgeColumns'
import { quoteIdent } from '@/shared/sql/quoting'
import { castNumber, readFirstTexts } from './fitColumnTypes'

/** Takes the last row out of a table of texts if it adds up the others, and returns its texts. */
export const passOverTotals = async (
  connection: DuckDBConnection,
  table: string,
  columnNames: readonly string[],
  separator: string,
): Promise<string[]> => {
  const ask = (sql: string) => connection.runAndReadAll(sql)
  const [[count] = []] = (await ask(`SELECT count(*) FROM ${table}`)).getRows()
  const place = Number(count) - 1
  if (place < FEWEST_ADDED) return []
  const ends = await ask(`FROM ${table} WHERE rowid >= ${place - 1}`)
  const [above, last] = ends.getRows().map((row) => row.map((text) => String(text ?? '').trim()))
  if (!above || !last || !isCalledTotal(last, above)) return []

  const formats = judgeColumns(await readFirstTexts(connection, table, columnNames), separator)
  const totals = columnNames.flatMap((name, index) => {
    const [text, format] = [last[index], formats[index]]
    if (!text || format?.type !== 'number') return []
    const total = readText(text, format)
    if (typeof total !== 'number') return []
    return { total, sum: `sum(${castNumber(quoteIdent(name, 'duckdb'), format, 'DOUBLE')})` }
  })
  if (totals.length === 0) return []
  const sums = await ask(`SELECT ${totals.map(({ sum }) => sum)} FROM ${table} WHERE rowid < ${place}`)
  const [added = []] = sums.getRows()
  if (!totals.every(({ total }, index) => isSum(total, Number(added[index])))) return []
  await connection.run(`DELETE FROM ${table} WHERE rowid = ${place}`)
  return last.filter(Boolean)
}
