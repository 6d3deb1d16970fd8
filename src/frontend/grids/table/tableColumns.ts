import type { NamedColumn } from '@/frontend/grids/body/gridColumn'
import type { ResultColumn } from '@/shared/data/queryResult'
import type { CatalogTable, ForeignKeyTarget } from '@/shared/data/schemaCatalog'
import { sameName } from '@/shared/sql/sameName'

export interface TableColumn extends NamedColumn {
  nullable: boolean
  isComputed: boolean
  /** Absent where the type doesn't limit them. */
  decimals?: number
  /** Never blank. */
  defaultValue: string | undefined
  foreignKeyTarget: ForeignKeyTarget | undefined
  isEditableInNewRow: boolean
  /** No row can be inserted without a value for it. */
  isRequired: boolean
}

/** The scale in a type such as `NUMERIC(10,2)`, for the catalogs that tell no more. */
const readDecimals = (dataType: string): number | undefined => {
  const [, scale] = /\(\s*\d+\s*,\s*(\d+)\s*\)/.exec(dataType) ?? []
  return scale === undefined ? undefined : Number(scale)
}

/** The columns of the loaded page, else those that the catalog knows. Where both know one, the catalog tells more. */
export const tableColumns = (loaded: readonly ResultColumn[], table: CatalogTable | null): TableColumn[] => {
  const { columns = [], foreignKeys = [] } = table ?? {}
  return (loaded.length > 0 ? loaded : columns).map((listed) => {
    const { name } = listed
    const known =
      columns.find((column) => column.name === name) ?? columns.find((column) => sameName(column.name, name))
    const isIdentity = Boolean(known?.isIdentity || listed.isIdentity)
    const isComputed = known?.isComputed ?? false
    const nullable = known?.nullable ?? listed.nullable
    const defaultValue = known?.defaultValue?.trim() || undefined
    const isEditableInNewRow = !isIdentity && !isComputed
    const dataType = known?.dataType || listed.dataType
    return {
      name,
      dataType,
      decimals: known?.scale ?? readDecimals(dataType),
      isPrimaryKey: Boolean(known?.isPrimaryKey || listed.isPrimaryKey),
      isForeignKey: known?.isForeignKey || foreignKeys.some(({ column }) => sameName(column, name)),
      isIdentity,
      isComputed,
      nullable,
      defaultValue,
      foreignKeyTarget: known?.foreignKeyTarget,
      isEditableInNewRow,
      isRequired: isEditableInNewRow && !nullable && defaultValue === undefined,
    }
  })
}
