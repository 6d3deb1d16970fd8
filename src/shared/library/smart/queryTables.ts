/*
 * Names the first few tables of a saved query, from its drawn graph and its SQL text, for use as
 * short labels.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isDrawableGraph } from '@/shared/designer/isDrawableGraph'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import { judgeTextOnce } from './judgeText'
import { namesBehind, stripSqlCommentsAndStrings } from './strippedSql'

const MOST_CHIPS = 3

/**
 * Rejects a keyword in place of a name, as in "UPDATE SET" within a MERGE. The inner lookahead
 * spares names that merely begin like one, such as "Orders".
 */
const NO_TABLE = String.raw`(?!\s+(?:SELECT|SET|VALUES|WHERE|GROUP|ORDER|INNER|LEFT|RIGHT|FULL|OUTER|CROSS)(?![\w$#.]))`
const findNames = namesBehind(`(?:FROM|JOIN|INTO|UPDATE)${NO_TABLE}`)
const findTables = judgeTextOnce((sql, dialect) => findNames(stripSqlCommentsAndStrings(sql, dialect)))

/** The first few tables that a query names, each once: those on its canvas, then those of its text. */
export const extractSqlTableChips = ({ queryGraphIr, sql }: SavedQuery, dialect: SqlDialect): string[] => {
  const tables = isDrawableGraph(queryGraphIr) ? queryGraphIr.tables : []
  const drawn = tables.map(({ schema, name }) => (schema ? `${schema}.${name}` : name))
  const chips = new Map<string, string>()
  for (const name of [...drawn, ...findTables(sql, dialect)]) {
    // Case is ignored and the first spelling stays, but "dbo.Orders" and "Orders" remain two
    // entries.
    if (name && !chips.has(name.toLowerCase())) chips.set(name.toLowerCase(), name)
  }
  return [...chips.values()].slice(0, MOST_CHIPS)
}
