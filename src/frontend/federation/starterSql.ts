/*
 * Builds the text of a first DuckDB query from the staged sources: the first two joined as `a` and
 * `b`, a lone one selected whole, or a constant SELECT when there is none. The join condition
 * comes from the first of three steps that yields one: joins detected with the catalog, a column
 * name on both sides, or the first column of each.
 */
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { detectCanvasAutoJoins } from '@/shared/designer/detectCanvasAutoJoins'
import type { StagedSource } from '@/shared/federation/federationSession'
import { quoteIdent } from '@/shared/sql/quoting'
import { sameName } from '@/shared/sql/sameName'

type Table = Pick<StagedSource, 'alias'> & { columns: readonly { name: string }[] }

/**
 * The default covers a source without columns, whose `columns[0]?.name` is undefined: the
 * condition then names `id`.
 */
const quote = (name = 'id') => quoteIdent(name, 'duckdb')

const writeCondition = (a: Table, b: Table, catalog: SchemaCatalog | null): string[] => {
  // The ids return in the detected joins and are written into the SQL as qualifiers, so they have
  // to equal the aliases in the FROM clause.
  const tables = [a, b].map(({ alias }, index) => ({ id: index === 0 ? 'a' : 'b', schema: '', name: alias }))
  const keys = detectCanvasAutoJoins(catalog, tables, []).map(({ join }) => {
    const { sourceTableId: source, sourceColumn: key, targetTableId: target, targetColumn } = join
    return `${source}.${quote(key)} = ${target}.${quote(sameName(key, targetColumn) ? key : targetColumn)}`
  })
  if (keys.length > 0) return [`  ON ${keys.join(' AND ')}`]
  const shared = a.columns.find(({ name }) => b.columns.some((other) => sameName(other.name, name)))
  if (shared) return [`  ON a.${quote(shared.name)} = b.${quote(shared.name)}`]
  return [
    '  -- Replace with your matching key columns',
    `  ON a.${quote(a.columns[0]?.name)} = b.${quote(b.columns[0]?.name)}`,
  ]
}

/**
 * A first query: the first two sources joined, or the only one. It has no limit of its own, so that a view
 * that shows only the first rows says so.
 */
export const writeStarterSql = ([a, b]: readonly Table[], catalog: SchemaCatalog | null): string => {
  if (!a) return 'SELECT 1 AS ready;\n'
  const from = b
    ? [`FROM ${quote(a.alias)} AS a`, `INNER JOIN ${quote(b.alias)} AS b`, ...writeCondition(a, b, catalog)]
    : [`FROM ${quote(a.alias)}`]
  return `${['-- Cross-Source Sandbox (Local DuckDB · Read-Only)', 'SELECT *', ...from].join('\n')};\n`
}
