/*
 * Turns the engine's written output into results whose rows stay JSON bytes until they are read.
 * The first read parses all pieces and keeps the array, and from then on that array is what gets
 * written, so changes to it are not lost.
 */
import type { QueryOutput } from '@/providers/common/answerQuery'
import type { RowValues } from '@/shared/data/cellValue'
import type { ResultSet } from '@/shared/data/queryResult'
import { standInFor } from '@/shared/writtenJson'
import type { WrittenOutput, WrittenResultSet } from './process/protocol'

/** Parses the rows only if this process reads them. They go to the window as JSON. */
const openResultSet = ({ rowsJson, ...result }: WrittenResultSet): ResultSet => {
  let rows: RowValues[] | undefined
  const readRows = (): RowValues[] => {
    rows ??= rowsJson.flatMap((json): RowValues[] => JSON.parse(String(Buffer.from(json))))
    return rows
  }
  const resultSet: ResultSet = {
    ...result,
    get rows() {
      return readRows()
    },
  }
  // Names each field that is sent: a new field of the result must be added here too.
  const toJSON = () => {
    const { columns, rowCount, totalRowCountEstimate, truncated, affectedRows } = resultSet
    const written = (!rows && standInFor(rowsJson)) || readRows()
    return { columns, rowCount, totalRowCountEstimate, truncated, affectedRows, rows: written }
  }
  // Defined this way, `toJSON` is not enumerable, so spreading a result doesn't copy it.
  return Object.defineProperty(resultSet, 'toJSON', { value: toJSON })
}

export const openOutput = ({ resultSets, ...output }: WrittenOutput): QueryOutput => ({
  ...output,
  resultSets: resultSets.map(openResultSet),
})
