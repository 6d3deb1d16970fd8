/*
 * Turns the summary of a federation session into a DuckDB schema catalog. Each staged source
 * becomes a table of the main schema under its alias, and the list of routines stays empty.
 */
import { assembleCatalog } from '@/providers/common/assembleCatalog'
import { describeTable, MAIN_SCHEMA } from '@/providers/duckdb/readCatalog'
import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { FederationSessionSummary, StagedSource } from '@/shared/federation/federationSession'

const describeSource = (source: StagedSource): CatalogTable => {
  const { alias, connectionName, engineType, rowCount, rowBudget, truncated } = source
  // Positions count from 1, so the column at index 0 gets position 1.
  const columns = source.columns.map((column, index) => ({
    ...column,
    isForeignKey: false,
    ordinalPosition: index + 1,
  }))
  // Key columns keep their column order and share one index, so a key of two columns gives one
  // entry with two names.
  const keys = columns.filter(({ isPrimaryKey }) => isPrimaryKey).map(({ name }) => name)
  const cap = truncated ? `, capped at ${rowBudget}` : ''
  const table = describeTable(alias, columns, rowCount)
  return {
    ...table,
    indexes: keys.length > 0 ? [{ name: `pk_${alias}`, columns: keys, isUnique: true, isPrimary: true }] : [],
    ddl: `-- Staged from ${connectionName} (${engineType}, ${rowCount} rows${cap})\n${table.ddl}`,
  }
}

export const buildSessionCatalog = ({
  connectionId,
  name,
  sources,
}: FederationSessionSummary): SchemaCatalog =>
  assembleCatalog({ id: connectionId, name }, 'duckdb', {
    schemas: [MAIN_SCHEMA],
    tables: sources.map(describeSource),
    routines: [],
  })
