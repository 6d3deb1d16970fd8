import { reportsFileSize } from '@/frontend/schema/reportsFileSize'
import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { findHealthFindings } from './findHealthFindings'
import { rankEntityHubs, rankLargestTables, rankWidestTables } from './rankTables'

const sum = (tables: CatalogTable[], of: (table: CatalogTable) => number | undefined) =>
  tables.reduce((total, table) => total + (of(table) ?? 0), 0)

const measureStorage = ({ tables, dialect }: SchemaCatalog) =>
  reportsFileSize(dialect)
    ? tables.reduce((most, { storageSizeBytes = 0 }) => Math.max(most, storageSizeBytes), 0)
    : sum(tables, ({ storageSizeBytes }) => storageSizeBytes)

/** Views are counted, but take part in no other total, ranking or finding. */
export const computeDatabaseOverviewStats = (catalog: SchemaCatalog) => {
  const { tables, views, schemas, procedures, functions, triggers } = catalog
  return {
    tableCount: tables.length,
    viewCount: views.length,
    schemaCount: schemas.length || 1,
    routineCount: procedures.length + functions.length + triggers.length,
    totalEstimatedRows: sum(tables, ({ rowCountEstimate }) => rowCountEstimate),
    hasRowEstimates: tables.some(({ rowCountEstimate }) => rowCountEstimate !== undefined),
    totalColumns: sum(tables, ({ columns }) => columns.length),
    totalIndexes: sum(tables, ({ indexes }) => indexes.length),
    totalForeignKeys: sum(tables, ({ foreignKeys }) => foreignKeys.length),
    totalStorageBytes: measureStorage(catalog),
    largestTables: rankLargestTables(tables),
    entityHubs: rankEntityHubs(tables),
    widestTables: rankWidestTables(tables),
    healthFindings: findHealthFindings(tables),
  }
}

export type DatabaseOverviewStats = ReturnType<typeof computeDatabaseOverviewStats>
