/*
 * Turns columns and tables into the one-line details and longer documentation shown beside
 * completion items. The functions are pure string builders. The catalog index calls the two table
 * formatters once per table while it is built.
 */
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { ResolvedColumn } from './resolvedColumn'

/**
 * Limits the names listed in a table's documentation; the column count there still covers the
 * whole table.
 */
const SHOWN_COLUMNS = 12

/** Templates are faster than joined lists, and thousands of columns may be described at each keystroke. */
const keyBadges = ({ isPrimaryKey, isForeignKey, fkTarget }: ResolvedColumn): string => {
  // A foreign key whose target is unknown is shown as a bare FK.
  const foreign = fkTarget ? `FK → ${fkTarget}` : 'FK'
  if (!isPrimaryKey) return isForeignKey ? ` · ${foreign}` : ''
  return isForeignKey ? ` · PK, ${foreign}` : ' · PK'
}

/** `int · PK, FK → customers.id · orders (o)` */
export const formatColumnDetail = (col: ResolvedColumn, includeSource = true): string => {
  // keyBadges brings its own leading separator, so a column without keys adds nothing after its
  // type.
  const column = col.dataType + keyBadges(col)
  if (!includeSource) return column
  return col.sourceAlias
    ? `${column} · ${col.sourceName} (${col.sourceAlias})`
    : `${column} · ${col.sourceName}`
}

export const formatColumnDoc = (col: ResolvedColumn): string => {
  const nullability = col.nullable ? 'NULL' : 'NOT NULL'
  const target = col.fkTarget ? ` → \`${col.fkTarget}\`` : ''
  const primary = col.isPrimaryKey ? '\nPrimary Key' : ''
  const foreign = col.isForeignKey ? `\nForeign Key${target}` : ''
  return `Column \`${col.name}\` on \`${col.sourceName}\`\nType: \`${col.dataType}\` (${nullability})${primary}${foreign}`
}

const kindWord = (table: CatalogTable): string => (table.kind === 'view' ? 'View' : 'Table')

export const formatTableDetail = (table: CatalogTable): string =>
  `${kindWord(table)} · ${table.schema} (${table.columns.length} cols)`

export const formatTableDoc = (meta: CatalogTable): string => {
  const shown = meta.columns.slice(0, SHOWN_COLUMNS).map((column) => column.name)
  // With 15 columns, 12 are listed and the text ends in (+3 more); with 12 or fewer hidden is 0
  // and the suffix is dropped.
  const hidden = meta.columns.length - shown.length
  const rest = hidden > 0 ? `, … (+${hidden} more)` : ''
  return `${kindWord(meta)} \`${meta.fullName}\` (${meta.columns.length} columns)\nColumns: ${shown.join(', ')}${rest}`
}
