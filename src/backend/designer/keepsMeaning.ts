import { placeTables } from '@/shared/designer/emit/fromClause'
import { findGroupingRows, formatColumnExpression } from '@/shared/designer/emit/rowSql'
import type { QueryGraphColumn, QueryGraphIr } from '@/shared/designer/queryGraphIr'
import { wordsOf } from '@/shared/wordsOf'
import { normalizeExprForMatch } from './drawRows'
import type { SelectStatement } from './readSelect'
import { tokenize } from './tokens'

/** Whether the tables keep their order, and each outer join still covers the same tables. */
const keepsJoins = (ir: QueryGraphIr, { from }: SelectStatement): boolean => {
  const comma = from.findIndex(({ join }, index) => index > 0 && !join)
  // JOIN binds more tightly than a comma, but not more than the CROSS JOIN that replaces the comma.
  const widensOuterJoin =
    comma > 0 && from.slice(comma).some(({ join }) => join?.type === 'RIGHT' || join?.type === 'FULL')
  return !widensOuterJoin && placeTables(ir).every(({ table }, index) => table === ir.tables[index])
}

/** Words that return one value for each input. */
const SCALAR_WORDS = wordsOf(`
  CASE WHEN THEN ELSE END AND OR NOT IS IN LIKE BETWEEN NULL TRUE FALSE UPPER LOWER TRIM CONCAT COALESCE IFNULL
  ISNULL NVL NULLIF ROUND ABS SUBSTR SUBSTRING LEFT RIGHT LENGTH REPLACE
`)

/** Beside an aggregate, plain rows are added to GROUP BY: harmless only if the keys fix their value. */
const keepsGroups = (ir: QueryGraphIr, { groupBy }: SelectStatement): boolean => {
  const writtenFor = (row: QueryGraphColumn) =>
    normalizeExprForMatch(formatColumnExpression(row, ir), ir.dialect)
  const keys = [
    ...groupBy.map(({ text }) => normalizeExprForMatch(text, ir.dialect)),
    ...ir.columns.filter(({ aggregate }) => aggregate === 'GROUP_BY').map(writtenFor),
  ]
  const isDecided = (row: QueryGraphColumn): boolean => {
    const written = writtenFor(row)
    if (row.expression === '*') return false
    if (keys.includes(written)) return true
    const tokens = tokenize(written, ir.dialect)
    const columns = tokens.flatMap(({ kind, source }, index) => {
      if (kind !== 'name' || tokens[index + 1]?.key === '.') return []
      return tokens[index - 1]?.key === '.' ? `${tokens[index - 2]?.source} . ${source}` : source
    })
    return (
      columns.length > 0 &&
      columns.every((column) => keys.includes(column)) &&
      tokens.every(({ kind, key }) => kind !== 'word' || SCALAR_WORDS.includes(key))
    )
  }
  return findGroupingRows(ir).every((row) => row.aggregate === 'GROUP_BY' || isDecided(row))
}

/** Whether the statement still returns the same rows after all that the emitter adds to it. */
export const keepsMeaning = (ir: QueryGraphIr, statement: SelectStatement): boolean =>
  keepsJoins(ir, statement) && keepsGroups(ir, statement)
