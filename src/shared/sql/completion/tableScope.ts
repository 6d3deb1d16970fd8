import { sameName } from '@/shared/sql/sameName'
import type { ResolvedColumn } from './resolvedColumn'

/** One source of rows of a statement. */
export interface TableScope {
  alias?: string
  /** As the catalog spells it, or as the statement names a common table expression or derived table. */
  tableName: string
  /** Of a table or view. */
  schema?: string
  kind: 'table' | 'view' | 'cte' | 'subquery'
  columns: ResolvedColumn[]
}

/** The columns of the statement's common table expressions, by lower-case name. */
export type CteMap = ReadonlyMap<string, ResolvedColumn[]>

/** The first source that goes by the name, be it an alias or its own. */
export const findScope = (scopes: TableScope[], name: string): TableScope | undefined =>
  scopes.find(({ alias, tableName }) => sameName(alias, name) || sameName(tableName, name))
