import { Database } from 'lucide-react'
import { useMemo } from 'react'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { FigureStrip } from '@/frontend/schema/FigureStrip'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { EmptyState } from '@/frontend/ui/EmptyState'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { computeDatabaseOverviewStats, type DatabaseOverviewStats } from './computeDatabaseOverviewStats'
import { formatCompactNumber } from './formatFigures'
import { LargestTablesSection } from './LargestTablesSection'
import { OverviewHeader } from './OverviewHeader'
import { RecentQueriesSection } from './RecentQueriesSection'

const figuresOf = (stats: DatabaseOverviewStats) => {
  const { tableCount, schemaCount, totalColumns, hasRowEstimates, totalEstimatedRows, totalForeignKeys } =
    stats
  const schemas = schemaCount === 1 ? 'schema' : 'schemas'
  const { label, value, subLabel } = stats.fourthKpi
  return [
    {
      label: 'Tables',
      value: String(tableCount),
      detail: `${schemaCount} ${schemas} · ${totalColumns} cols`,
    },
    {
      label: 'Estimated Rows',
      value: hasRowEstimates ? formatCompactNumber(totalEstimatedRows) : '—',
      detail: hasRowEstimates ? 'Across all tables' : 'Row counts unavailable',
      title: hasRowEstimates ? `${totalEstimatedRows.toLocaleString()} estimated rows` : undefined,
    },
    {
      label: 'Relationships',
      value: String(totalForeignKeys),
      detail: totalForeignKeys === 1 ? 'Foreign key constraint' : 'Foreign key constraints',
    },
    { label, value, detail: subLabel },
  ]
}

const Overview = ({ catalog }: { catalog: SchemaCatalog }) => {
  const stats = useMemo(() => computeDatabaseOverviewStats(catalog), [catalog])
  const hasSqlEditor = useRoleStore((state) => state.capabilities.showSqlEditor)
  const largestTable = stats.largestTables[0]?.table
  return (
    <article aria-label="Database overview" className="flex h-full flex-col">
      <OverviewHeader catalog={catalog} largestTable={largestTable} />
      <div className="@container min-h-0 flex-1 overflow-y-auto">
        <div className="grid gap-4 px-5 py-4">
          <FigureStrip figures={figuresOf(stats)} />
          <div className="grid items-start gap-4 @4xl:grid-cols-[7fr_5fr]">
            <LargestTablesSection stats={stats} />
            {hasSqlEditor && (
              <RecentQueriesSection databaseName={catalog.databaseName} firstTable={largestTable} />
            )}
          </div>
        </div>
      </div>
    </article>
  )
}

/** The connection's home: what its database holds, and where to begin. */
export const DatabaseOverviewView = () => {
  const catalog = useWorkbenchStore((state) => state.catalog)
  if (catalog) return <Overview catalog={catalog} />
  return (
    <EmptyState icon={Database} title="No active database">
      Connect to a database or open the Sample Workspace to explore tables and run queries.
    </EmptyState>
  )
}
