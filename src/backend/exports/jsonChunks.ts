import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'

/**
 * An array with one object for each row. The members are put together here, because an object of the language
 * would move names such as "2024" to the front.
 */
export function* buildJsonChunks(columns: readonly string[], rows: Iterable<RowValues>): Generator<string> {
  const members = columns.map((name) => ({ key: `\n    ${JSON.stringify(name)}: `, read: cellReader(name) }))
  yield '[\n'
  let separator = ''
  for (const row of rows) {
    const texts = members.map(({ key, read }) => {
      const value = read(row) ?? null
      const text = JSON.stringify(value, null, 2)
      return key + (typeof value === 'object' ? text.replaceAll('\n', '\n    ') : text)
    })
    yield texts.length ? `${separator}  {${texts.join(',')}\n  }` : `${separator}  {}`
    separator = ',\n'
  }
  yield separator ? '\n]\n' : ']\n'
}
