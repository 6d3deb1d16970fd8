import { ChartColumn, CodeXml, Eye, GitBranch, Table2 } from 'lucide-react'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { ObjectHeader } from '@/frontend/common/ObjectHeader'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { SubViewSwitch } from '@/frontend/schema/SubViewSwitch'
import { useInspectedSource } from '@/frontend/schema/useInspectedSource'
import { useSchemaTools } from '@/frontend/schema/useSchemaTools'
import { openTableAsInsight } from '@/frontend/state/workbench/handOffs/openTableAsInsight'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { buildSelectTopSql } from '@/shared/sql/objectSql'
import { DEFAULT_ROW_LIMIT } from '@/shared/sql/rowLimits/rowLimit'
import { LockNote } from './LockNote'

const STARTER_ROWS = 500

const kinds = { table: { icon: Table2, label: 'Table' }, view: { icon: Eye, label: 'View' } }

export const TableHeader = ({ table }: { table: CatalogTable }) => {
  const { openTableGrid, openTableInWizard, createSqlTab } = useWorkbenchStore.getState()
  const { showBrackwell, showSqlEditor, showInsights } = useCapabilities()
  const { databaseName, environment, dialect } = useInspectedSource()
  const { icon, label } = kinds[table.kind]
  const isLocked = useSchemaTools(table) === 'locked'
  return (
    <ObjectHeader
      icon={icon}
      title={table.fullName}
      facts={[label, databaseName, getEnvironmentStyle(environment).label]}
      badge={isLocked && <LockNote />}
    >
      <SubViewSwitch tableFullName={table.fullName} shown="schema" />
      <Button variant="primary" className="ml-1" onClick={() => void openTableGrid(table, DEFAULT_ROW_LIMIT)}>
        Open Top 5,000
      </Button>
      {showBrackwell && (
        <Button icon={GitBranch} onClick={() => void openTableInWizard(table)}>
          Query in Wizard
        </Button>
      )}
      {showSqlEditor && (
        <Button
          icon={CodeXml}
          onClick={() => createSqlTab(table.name, buildSelectTopSql(table, dialect, STARTER_ROWS))}
        >
          New SQL
        </Button>
      )}
      {showInsights && (
        <Tooltip text="Visualize table in Vuzuveru" side="bottom">
          <Button icon={ChartColumn} onClick={() => openTableAsInsight(table)}>
            Visualize
          </Button>
        </Tooltip>
      )}
    </ObjectHeader>
  )
}
