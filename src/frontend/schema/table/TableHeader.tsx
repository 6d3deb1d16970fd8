/*
 * Heads the page of a table or view with its title, a button that opens its rows in a grid, and
 * ways to carry it on into other tools. Below that, a line tells its kind, database and
 * environment, with a note if the schema can't be changed. The capabilities of the role decide
 * which of the other tools are offered, while the grid is there for every role. Nothing is kept
 * here: each press calls into the workbench.
 */
import { ChartColumn, CodeXml, Eye, GitBranch, Table2 } from 'lucide-react'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { TableTitle } from '@/frontend/schema/TableTitle'
import { useInspectedSource } from '@/frontend/schema/useInspectedSource'
import { useSchemaTools } from '@/frontend/schema/useSchemaTools'
import { openTableAsInsight } from '@/frontend/state/workbench/handOffs/openTableAsInsight'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Toolbar, ToolbarGroup, ToolbarSpacer } from '@/frontend/ui/Toolbar'
import { Truncate } from '@/frontend/ui/Truncate'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { buildSelectTopSql } from '@/shared/sql/objectSql'
import { DEFAULT_ROW_LIMIT } from '@/shared/sql/rowLimits/rowLimit'
import { LockNote } from './LockNote'

/**
 * Goes into the SQL text of a new tab. The grid has its own limit, DEFAULT_ROW_LIMIT.
 */
const STARTER_ROWS = 500

/**
 * Looked up by table.kind without a fallback, so a further kind needs an entry here.
 */
const kinds = { table: { icon: Table2, label: 'Table' }, view: { icon: Eye, label: 'View' } }

/**
 * Without "as const" the values would widen to string and no longer fit props that accept only
 * certain words.
 */
const quiet = { size: 'small', variant: 'quiet', iconWhen: 'tiny' } as const

const HandOffs = ({ table }: { table: CatalogTable }) => {
  // Reads the actions once without subscribing, so changes in the workbench don't render these
  // buttons again.
  const { openTableInWizard, createSqlTab } = useWorkbenchStore.getState()
  const { showBrackwell, showSqlEditor, showInsights } = useCapabilities()
  // The dialect is needed because the way to limit rows and quote names differs between databases.
  const { dialect } = useInspectedSource()
  return (
    <ToolbarGroup>
      {showBrackwell && (
        <Button {...quiet} icon={GitBranch} onClick={() => void openTableInWizard(table)}>
          Query in Wizard
        </Button>
      )}
      {showSqlEditor && (
        <Button
          {...quiet}
          icon={CodeXml}
          onClick={() => createSqlTab(table.name, buildSelectTopSql(table, dialect, STARTER_ROWS))}
        >
          New SQL
        </Button>
      )}
      {showInsights && (
        <Button
          {...quiet}
          icon={ChartColumn}
          title="Visualize table in Vuzuveru"
          onClick={() => openTableAsInsight(table)}
        >
          Visualize
        </Button>
      )}
    </ToolbarGroup>
  )
}

export const TableHeader = ({ table }: { table: CatalogTable }) => {
  const { openTableGrid } = useWorkbenchStore.getState()
  const { databaseName, environment } = useInspectedSource()
  const { icon: Icon, label } = kinds[table.kind]
  // Empty parts are filtered out before joining, so a missing database name leaves no stray dot.
  // The call of useSchemaTools within the markup runs on every render, as hooks must; don't move
  // it behind a condition.
  return (
    <div className="@container shrink-0">
      <Toolbar aria-label="Table" wraps className="gap-2.5 pl-3.5">
        <TableTitle table={table} shown="schema" />
        <ToolbarSpacer />
        <Button size="small" variant="primary" onClick={() => void openTableGrid(table, DEFAULT_ROW_LIMIT)}>
          Open Top 5,000
        </Button>
        <HandOffs table={table} />
      </Toolbar>
      <div className="flex min-h-9 flex-wrap items-center gap-x-4 border-line border-b px-3.5 py-1 text-muted text-sm">
        <span className="flex min-w-0 items-center gap-1.5">
          <Icon />
          <Truncate className="select-text">
            {[label, databaseName, getEnvironmentStyle(environment).label].filter(Boolean).join(' · ')}
          </Truncate>
        </span>
        {useSchemaTools(table) === 'locked' && <LockNote />}
      </div>
    </div>
  )
}
