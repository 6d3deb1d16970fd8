/*
 * Lists what can be done with a local data file. Unlike a catalog table, the file has no table at
 * hand when the menu is built, so each entry that needs one passes its action to
 * runLocalFileAction, which supplies the table after the click. Only copying the name does without
 * that step.
 */
import { ChartColumn, CodeXml, Copy, FileSpreadsheet, GitBranch, Table2 } from 'lucide-react'
import { copyLabelled } from '@/frontend/common/copyLabelled'
import { runLocalFileAction } from '@/frontend/explorer/actions/runLocalFileAction'
import { handleOpenTableInWorksheet } from '@/frontend/explorer/actions/tableActions'
import { currentSource } from '@/frontend/state/items/currentSource'
import { openTableAsInsight } from '@/frontend/state/workbench/handOffs/openTableAsInsight'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { buildSelectTopSql } from '@/shared/sql/objectSql'
import { DEFAULT_ROW_LIMIT } from '@/shared/sql/rowLimits/rowLimit'

export const localFileMenu = (fileConn: ConnectionProfile): MenuEntries => {
  // The role is read now, to choose the entries.
  const { capabilities } = currentSource()
  const { openTableGrid, openTableInWizard, createSqlTab } = useWorkbenchStore.getState()
  // Returns a click handler and starts nothing yet. Whatever `act` returns is accepted, so plain
  // and async actions can both be passed by name.
  const withFirstTable = (act: (table: CatalogTable) => unknown) => () =>
    void runLocalFileAction(fileConn, act)
  // The "5,000" in the label is plain text while the limit is DEFAULT_ROW_LIMIT; change them
  // together.
  return [
    {
      icon: Table2,
      label: 'Open Top 5,000 Rows',
      onSelect: withFirstTable((table) => openTableGrid(table, DEFAULT_ROW_LIMIT)),
    },
    capabilities.showBrackwell && {
      icon: GitBranch,
      label: 'Add to Brackwell',
      onSelect: withFirstTable(openTableInWizard),
    },
    capabilities.showInsights && {
      icon: ChartColumn,
      label: 'Create Insight…',
      onSelect: withFirstTable(openTableAsInsight),
    },
    capabilities.showWorksheets && {
      icon: FileSpreadsheet,
      label: 'Open in Worksheet…',
      onSelect: withFirstTable(handleOpenTableInWorksheet),
    },
    capabilities.showSqlEditor && {
      icon: CodeXml,
      label: 'New SQL Query',
      // The dialect is the file's own, which is known once it is open.
      onSelect: withFirstTable((table) =>
        createSqlTab(table.name, buildSelectTopSql(table, currentSource().dialect)),
      ),
    },
    { kind: 'separator' },
    { icon: Copy, label: 'Copy Name', onSelect: () => void copyLabelled(fileConn.name, fileConn.name) },
  ]
}
