import type { CatalogColumn, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { findCatalogTableMatch } from '@/shared/designer/hydrateWizardIrWithCatalog'
import type { QueryGraphJoin, QueryGraphTable } from '@/shared/designer/queryGraphIr'
import { sameName } from '@/shared/sql/sameName'

export type ShownColumn = Pick<CatalogColumn, 'name' | 'dataType' | 'isPrimaryKey' | 'isForeignKey'>

/** A card with more columns than this pins its keys and joined columns, and scrolls the rest. */
export const TALL_TABLE_THRESHOLD = 8

export const findConnectedColumns = (tableId: string, joins: QueryGraphJoin[]): string[] =>
  joins
    .flatMap((join) => [
      join.sourceTableId === tableId ? join.sourceColumn : '',
      join.targetTableId === tableId ? join.targetColumn : '',
    ])
    .filter(Boolean)

/** The columns that the catalog or the inner SELECT knows, then any others that are ticked or joined. */
export const listCardColumns = (
  table: QueryGraphTable,
  joins: QueryGraphJoin[],
  catalog: SchemaCatalog | null,
): ShownColumn[] => {
  const columns: ShownColumn[] = [...(findCatalogTableMatch(catalog, table)?.columns ?? [])]
  const mentioned = [
    ...(table.derivedColumns ?? []),
    ...table.selectedColumns,
    ...findConnectedColumns(table.id, joins),
  ]
  for (const name of mentioned) {
    if (columns.some((column) => sameName(column.name, name))) continue
    columns.push({ name, dataType: '', isPrimaryKey: false, isForeignKey: false })
  }
  return columns
}

const SHORT_TYPES: [RegExp, string][] = [
  [/INT/, 'INT'],
  [/CHAR|^(?:STRING|CLOB)$/, 'TEXT'],
  [/^(?:DOUBLE PRECISION|DOUBLE|FLOAT)$/, 'REAL'],
  [/^(?:DECIMAL|NUMERIC|MONEY)$/, 'DEC'],
  [/^(?:BOOLEAN|BIT)$/, 'BOOL'],
  [/^TIMESTAMP/, 'TS'],
  [/^DATETIME/, 'DATE'],
]

export const formatShortDataType = (rawType: string): string => {
  const type = rawType
    .trim()
    .toUpperCase()
    .replace(/\s*\([^()]*\)$/, '')
  return SHORT_TYPES.find(([pattern]) => pattern.test(type))?.[1] ?? type.slice(0, 8)
}
