import { assembleCatalog } from '@/providers/common/assembleCatalog'
import { buildCreateTableDdl } from '@/providers/common/createTableDdl'
import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { FederationSessionSummary, StagedSource } from '@/shared/federation/federationSession'

const SCHEMA = 'main'

const describeTable = (source: StagedSource): CatalogTable => {
  const { alias, connectionName, engineType, rowCount, rowBudget, truncated } = source
  const columns = source.columns.map((column, index) => ({
    ...column,
    isForeignKey: false,
    ordinalPosition: index + 1,
  }))
  const keys = columns.filter(({ isPrimaryKey }) => isPrimaryKey).map(({ name }) => name)
  const cap = truncated ? `, capped at ${rowBudget}` : ''
  const origin = `-- Staged from ${connectionName} (${engineType}, ${rowCount} rows${cap})`
  return {
    schema: SCHEMA,
    name: alias,
    fullName: alias,
    kind: 'table',
    rowCountEstimate: rowCount,
    columns,
    indexes: keys.length > 0 ? [{ name: `pk_${alias}`, columns: keys, isUnique: true, isPrimary: true }] : [],
    foreignKeys: [],
    ddl: `${origin}\n${buildCreateTableDdl(SCHEMA, alias, columns, [], 'duckdb')}`,
  }
}

export const buildSessionCatalog = ({
  connectionId,
  name,
  sources,
}: FederationSessionSummary): SchemaCatalog =>
  assembleCatalog({ id: connectionId, name }, 'duckdb', {
    schemas: [SCHEMA],
    tables: sources.map(describeTable),
    routines: [],
  })
