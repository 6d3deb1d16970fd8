import { CodeXml, Database, RefreshCw } from 'lucide-react'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { useMinute } from '@/frontend/common/useMinute'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { ObjectHeader } from '@/frontend/schema/ObjectHeader'
import { useInspectedSource } from '@/frontend/schema/useInspectedSource'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tag } from '@/frontend/ui/Tag'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatTableReference } from '@/shared/sql/identifiers'
import { formatRelativeTime } from './formatFigures'

const DIALECT_DISPLAY_LABELS: Record<SqlDialect, string> = {
  tsql: 'SQL Server · T-SQL',
  postgres: 'PostgreSQL',
  mysql: 'MySQL / MariaDB',
  oracle: 'Oracle',
  sqlite: 'SQLite',
  duckdb: 'Local File · DuckDB',
}

const findEndpoint = ({ host, port, filePath }: ConnectionProfile): string | undefined => {
  if (host) return port ? `${host}:${port}` : host
  return filePath?.split(/[/\\]/).at(-1)
}

const writeStarter = ({ databaseName, dialect }: SchemaCatalog, table: CatalogTable | undefined): string =>
  [
    `-- ${databaseName.replace(/\s+/g, ' ')}`,
    ...(table ? ['SELECT *', `FROM ${formatTableReference(table, dialect)};`] : ['SELECT 1;']),
  ].join('\n')

interface OverviewHeaderProps {
  catalog: SchemaCatalog
  largestTable: CatalogTable | undefined
}

export const OverviewHeader = ({ catalog, largestTable }: OverviewHeaderProps) => {
  const { databaseName, dialect, refreshedAt } = catalog
  const now = useMinute()
  const { profile, environment } = useInspectedSource()
  const isRefreshing = useWorkbenchStore((state) => state.catalogLoading)
  const hasSqlEditor = useRoleStore((state) => state.capabilities.showSqlEditor)
  const { createSqlTab, refreshCatalog } = useWorkbenchStore.getState()
  const { label, tone } = getEnvironmentStyle(environment)
  return (
    <ObjectHeader
      icon={Database}
      title={databaseName}
      badge={<Tag tone={tone}>{environment === 'local' ? label : `${label} · Guardrails Active`}</Tag>}
      facts={[
        DIALECT_DISPLAY_LABELS[dialect],
        profile && findEndpoint(profile),
        `Refreshed ${formatRelativeTime(refreshedAt, now.getTime())}`,
      ]}
    >
      {hasSqlEditor && (
        <Button
          variant="primary"
          icon={CodeXml}
          onClick={() => createSqlTab(databaseName, writeStarter(catalog, largestTable))}
        >
          New SQL
        </Button>
      )}
      <IconButton
        icon={RefreshCw}
        label="Refresh database schema"
        variant="standard"
        busy={isRefreshing}
        onClick={() => void refreshCatalog(true)}
      />
    </ObjectHeader>
  )
}
