import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { formatStorageBytes } from './formatFigures'
import { type LargestTableEntry, rankLargestTables } from './rankLargestTables'

interface OverviewKpi {
  label: string
  value: string
  subLabel: string
}

export interface DatabaseOverviewStats {
  tableCount: number
  schemaCount: number
  totalEstimatedRows: number
  hasRowEstimates: boolean
  totalColumns: number
  totalForeignKeys: number
  /** What tells most of this database besides its tables. */
  fourthKpi: OverviewKpi
  largestTables: LargestTableEntry[]
}

const sum = (tables: CatalogTable[], of: (table: CatalogTable) => number | undefined) =>
  tables.reduce((total, table) => total + (of(table) ?? 0), 0)

const count = (number: number, noun: string) => `${number} ${noun}${number === 1 ? '' : 's'}`

const chooseFourthKpi = ({ tables, views, procedures, functions, triggers }: SchemaCatalog): OverviewKpi => {
  const routineCount = procedures.length + functions.length + triggers.length
  if (views.length + routineCount > 0) {
    const parts = [
      views.length && count(views.length, 'view'),
      routineCount && count(routineCount, 'routine'),
    ]
    return {
      label: 'Programmability',
      value: String(views.length + routineCount),
      subLabel: parts.filter(Boolean).join(' · '),
    }
  }
  const storageBytes = sum(tables, (table) => table.storageSizeBytes)
  if (storageBytes > 0)
    return { label: 'Storage', value: formatStorageBytes(storageBytes), subLabel: 'Estimated footprint' }
  const indexCount = sum(tables, ({ indexes }) => indexes.length)
  return {
    label: 'Indexes',
    value: String(indexCount),
    subLabel: indexCount === 1 ? 'Defined index' : 'Defined indexes',
  }
}

export const computeDatabaseOverviewStats = (catalog: SchemaCatalog): DatabaseOverviewStats => {
  const { tables, schemas } = catalog
  return {
    tableCount: tables.length,
    schemaCount: schemas.length || 1,
    totalEstimatedRows: sum(tables, ({ rowCountEstimate }) => rowCountEstimate),
    hasRowEstimates: tables.some(({ rowCountEstimate }) => rowCountEstimate !== undefined),
    totalColumns: sum(tables, ({ columns }) => columns.length),
    totalForeignKeys: sum(tables, ({ foreignKeys }) => foreignKeys.length),
    fourthKpi: chooseFourthKpi(catalog),
    largestTables: rankLargestTables(tables),
  }
}
