import type { NamedColumn } from '@/frontend/grids/body/gridColumn'
import type { ResultColumn } from '@/shared/data/queryResult'
import type { CatalogTable } from '@/shared/data/schemaCatalog'

/** The key columns of a table, in lower case. */
const keySetsOf = (table: CatalogTable | null) => {
  const { columns = [], foreignKeys = [] } = table ?? {}
  const namesOf = (names: string[]): ReadonlySet<string> => new Set(names.map((name) => name.toLowerCase()))
  return {
    pkSet: namesOf(columns.filter(({ isPrimaryKey }) => isPrimaryKey).map(({ name }) => name)),
    fkSet: namesOf([
      ...columns.filter(({ isForeignKey }) => isForeignKey).map(({ name }) => name),
      ...foreignKeys.map(({ column }) => column),
    ]),
  }
}

/** The columns of the loaded page, else those that the catalog knows. Of a type the catalog tells more. */
export const tableColumns = (loaded: readonly ResultColumn[], table: CatalogTable | null): NamedColumn[] => {
  const { pkSet, fkSet } = keySetsOf(table)
  const types = new Map(table?.columns.map(({ name, dataType }) => [name, dataType]))
  return (loaded.length > 0 ? loaded : (table?.columns ?? [])).map((column) => {
    const key = column.name.toLowerCase()
    return {
      name: column.name,
      dataType: types.get(column.name) || column.dataType,
      isPrimaryKey: column.isPrimaryKey || pkSet.has(key),
      isForeignKey: fkSet.has(key),
      isIdentity: column.isIdentity,
    }
  })
}
