import type { CatalogTable } from '@/shared/data/schemaCatalog'

/** A column as completion sees it. */
export interface ResolvedColumn {
  name: string
  /** The catalog's type, or `ANY` without one; `EXPR` and `CTE` for columns that only the statement has. */
  dataType: string
  isPrimaryKey: boolean
  isForeignKey: boolean
  nullable: boolean
  /** The statement named the column, not the catalog. */
  isNamedByStatement: boolean
  /** The table, view, common table expression or derived table that has the column. */
  sourceName: string
  sourceAlias?: string
  /** The table and column that a foreign key refers to, joined by a dot. */
  fkTarget?: string
}

export const tableToResolvedColumns = (meta: CatalogTable, alias?: string): ResolvedColumn[] =>
  meta.columns.map(({ name, dataType, isPrimaryKey, isForeignKey, nullable, foreignKeyTarget }) => ({
    name,
    dataType: dataType || 'ANY',
    isPrimaryKey,
    isForeignKey,
    nullable,
    isNamedByStatement: false,
    sourceName: meta.name,
    sourceAlias: alias,
    fkTarget: foreignKeyTarget && `${foreignKeyTarget.table}.${foreignKeyTarget.column}`,
  }))

export const statementColumn = (name: string, dataType: string, sourceName: string): ResolvedColumn => ({
  name,
  dataType,
  isPrimaryKey: false,
  isForeignKey: false,
  nullable: true,
  isNamedByStatement: true,
  sourceName,
})

/** Primary keys come first, then foreign keys, then the rest. */
export const columnSortRank = (
  column: Pick<ResolvedColumn, 'isPrimaryKey' | 'isForeignKey'>,
): '0' | '1' | '2' => {
  if (column.isPrimaryKey) return '0'
  return column.isForeignKey ? '1' : '2'
}
