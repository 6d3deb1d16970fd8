import { ChartColumn, CodeXml, Columns3, Download, GitBranch, Pencil, Plus, Search } from 'lucide-react'
import { useRef } from 'react'
import { FilterBox } from '@/frontend/grids/FilterBox'
import { RowLimitIndicator } from '@/frontend/grids/RowLimitIndicator'
import { WorksheetButton } from '@/frontend/grids/WorksheetButton'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { TableTitle } from '@/frontend/schema/TableTitle'
import { useSchemaTools } from '@/frontend/schema/useSchemaTools'
import { useShortcut } from '@/frontend/shell/menu/useShortcut'
import { openTableAsInsight } from '@/frontend/state/workbench/handOffs/openTableAsInsight'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { shortcutText } from '@/frontend/ui/shortcut'
import { Toolbar, ToolbarGroup, ToolbarSpacer } from '@/frontend/ui/Toolbar'
import type { RowValues } from '@/shared/data/cellValue'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { TableEditing } from './edits/useTableEditing'
import { SortChip } from './SortChip'
import { tableHandOffs } from './tableHandOffs'
import type { TablePage } from './useTablePage'

interface TableToolbarProps {
  page: TablePage
  editing: TableEditing
  selectedRow: RowValues | undefined
}

const quiet = { size: 'small', variant: 'quiet' } as const

const HandOffs = ({
  table,
  page,
  selectedRow,
}: Omit<TableToolbarProps, 'editing'> & { table: CatalogTable }) => {
  const { showSqlEditor, showBrackwell, showInsights, showWorksheets } = useCapabilities()
  const openTableInWizard = useWorkbenchStore((state) => state.openTableInWizard)
  const handOffs = tableHandOffs(table, page)
  return (
    <ToolbarGroup>
      {showSqlEditor && (
        <Button {...quiet} icon={CodeXml} iconWhen="tiny" onClick={handOffs.handleOpenSql}>
          SQL
        </Button>
      )}
      {showBrackwell && (
        <Button {...quiet} icon={GitBranch} iconWhen="tiny" onClick={() => void openTableInWizard(table)}>
          Wizard
        </Button>
      )}
      {showInsights && (
        <Button
          {...quiet}
          icon={ChartColumn}
          iconWhen="tiny"
          title="Visualize table in Vuzuveru"
          onClick={() => openTableAsInsight(table)}
        >
          Visualize
        </Button>
      )}
      {showWorksheets && (
        <WorksheetButton
          title="Open current rows in Worksheet (local sandbox copy)"
          iconWhen="tiny"
          shownCount={page.places.count}
          onOpenShown={handOffs.handleOpenCurrentInWorksheet}
          onPull={handOffs.handlePull10kInWorksheet}
          onOpenSelected={selectedRow && (() => handOffs.handleOpenSelectedRowInWorksheet(selectedRow))}
        />
      )}
      <Button
        {...quiet}
        icon={Download}
        iconWhen="tiny"
        disabled={page.rows.length === 0}
        onClick={handOffs.handleExport}
      >
        Export
      </Button>
    </ToolbarGroup>
  )
}

const EditingTools = ({ page: { table, loading }, editing }: Omit<TableToolbarProps, 'selectedRow'>) => {
  const canOpenSchemaDesigner = useSchemaTools(table) === 'usable'
  const selectTable = useWorkbenchStore((state) => state.selectTable)
  useShortcut('CmdOrCtrl+Shift+N', editing.handleJumpToNewRow)
  return (
    <ToolbarGroup>
      {table && canOpenSchemaDesigner && (
        <Button
          {...quiet}
          icon={Columns3}
          iconWhen="small"
          title="Open Table Structure & Index Designer"
          onClick={() => selectTable(table, false)}
        >
          Manage Columns & Indexes
        </Button>
      )}
      {editing.canAddRow && (
        <Button
          {...quiet}
          icon={Plus}
          iconWhen="tiny"
          title={`Add a new row at the bottom of the grid (${shortcutText('CmdOrCtrl+Shift+N')})`}
          disabled={loading}
          onClick={editing.handleJumpToNewRow}
        >
          New Row
        </Button>
      )}
      {editing.isAllowed && (
        <Button
          size="small"
          variant={editing.editMode ? 'active' : 'standard'}
          icon={Pencil}
          title={editing.hint}
          disabled={!editing.canAddRow}
          onClick={editing.toggleEditMode}
          className="ml-1 min-w-23"
        >
          {editing.editMode ? 'Editing' : 'Edit Cells'}
        </Button>
      )}
    </ToolbarGroup>
  )
}

/** Above, the table and the ways out of it; below, which rows are shown and the ways to change them. */
export const TableToolbar = ({ page, editing, selectedRow }: TableToolbarProps) => {
  const { table, result, rows, places, total, isUncounted, truncated, limit, filter, loading, isLoaded } =
    page
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  const { setGridLimit, setGridFilter } = useWorkbenchStore.getState()
  const filterBox = useRef<HTMLInputElement>(null)
  useShortcut('CmdOrCtrl+F', () => filterBox.current?.select())
  return (
    <div className="@container shrink-0">
      <Toolbar aria-label="Table" wraps className="gap-2.5 pl-3.5">
        <TableTitle table={table} shown="data" />
        <ToolbarSpacer />
        {table && <HandOffs table={table} page={page} selectedRow={selectedRow} />}
      </Toolbar>
      <Toolbar aria-label="Table data" size="small" wraps className="pl-3.5">
        <FilterBox
          ref={filterBox}
          label="Filter in results"
          placeholder="Filter in results…"
          clearLabel="Clear filter"
          icon={Search}
          value={filter}
          onChange={setGridFilter}
          className="mr-1 max-w-40 flex-[1_1_6rem] @4xl:max-w-52"
        />
        {!loading && (
          <RowLimitIndicator
            rowCount={places.count}
            loadedCount={rows.length}
            totalRowCount={isUncounted ? undefined : total}
            truncated={truncated}
            executionTimeMs={isLoaded ? result?.executionTimeMs : undefined}
            activeLimit={limit}
            onSelectLimit={setGridLimit}
          />
        )}
        {table && connectionId && <SortChip connectionId={connectionId} page={page} editing={editing} />}
        <div className="ml-auto">
          <EditingTools page={page} editing={editing} />
        </div>
      </Toolbar>
    </div>
  )
}
