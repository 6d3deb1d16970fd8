import type { DuckDBConnection } from '@duckdb/node-api'
import { holdTotals, isSum, type Total } from '@/providers/localFiles/holdTotals'
import { readText } from '@/shared/columns/columnFormat'
import { judgeColumns } from '@/shared/columns/judgeColumns'
import { quoteIdent } from '@/shared/sql/quoting'
import { castNumber, countSampleRows } from './fitColumnTypes'

/** Takes the last row out of a table of texts if it adds up the others, and returns its texts. */
export const passOverTotals = async (
  connection: DuckDBConnection,
  table: string,
  columnNames: readonly string[],
  separator: string,
): Promise<string[]> => {
  const [[count] = []] = (await connection.runAndReadAll(`SELECT count(*) FROM ${table}`)).getRows()
  const place = Number(count) - 1
  const readColumns = async (condition: string) => {
    const columns = (await connection.runAndReadAll(`FROM ${table} WHERE rowid ${condition}`)).getColumns()
    return columnNames.map((_, index) => (columns[index] ?? []).map((text) => String(text ?? '').trim()))
  }
  const last = (await readColumns(`= ${place}`)).map(([text = '']) => text)
  const sampleRows = Math.min(place, countSampleRows(columnNames))
  const formats = judgeColumns(await readColumns(`< ${sampleRows}`), separator)

  const numbers: { total: number; above: string }[] = []
  for (const [index, name] of columnNames.entries()) {
    const [text = '', format = { type: 'text' }] = [last[index], formats[index]]
    const value = text && format.type !== 'text' ? readText(text, format) : null
    if (format.type === 'number' && typeof value === 'number')
      numbers.push({ total: value, above: castNumber(quoteIdent(name, 'duckdb'), format, 'DOUBLE') })
    // A day or another number goes on with the data.
    else if (value !== null || /^[^\p{L}]*\d[^\p{L}]*$/u.test(text)) return []
  }
  const addUp = async (added: typeof numbers): Promise<Total[]> => {
    const sums = added.map(({ above }) => `sum(${above}), count(nullif(${above}, 0))`)
    const answer = await connection.runAndReadAll(`SELECT ${sums} FROM ${table} WHERE rowid < ${place}`)
    const [values = []] = answer.getRows()
    return added.map(({ total }, index) => {
      const [sum = 0, count = 0] = values.slice(2 * index, 2 * index + 2).map(Number)
      return { total, sum, count }
    })
  }
  // A file may have thousands of columns, and the first one tells mostly.
  const [first] = numbers.length > 0 ? await addUp(numbers.slice(0, 1)) : []
  if (!first || !isSum(first) || !holdTotals(await addUp(numbers))) return []
  await connection.run(`DELETE FROM ${table} WHERE rowid = ${place}`)
  return last.filter(Boolean)
}
