import { ChartColumn, Check, Download, ListFilter, Search, X } from 'lucide-react'
import type { GridColumn } from '@/frontend/grids/body/gridColumn'
import type { LoadedIndex } from '@/frontend/grids/body/rowPlaces'
import { FilterBox } from '@/frontend/grids/FilterBox'
import { ResultsHeightButton } from '@/frontend/grids/ResultsHeightButton'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import { Pill } from '@/frontend/ui/Pill'
import { Toolbar } from '@/frontend/ui/Toolbar'
import { formatCellRawText } from '@/shared/grid/rows/cellText'
import { filterTextForCell } from '@/shared/grid/rows/filterTextForCell'
import { ColumnsMenu } from './ColumnsMenu'
import { iconWhenNarrow } from './iconWhenNarrow'
import { HEAD_ROW_HEIGHT, ResultsHead } from './ResultsHead'
import { ResultsTable } from './ResultsTable'
import { countColumnFilters, withColumnFilter } from './resultsView'
import { rowAsJson, rowAsTsv } from './rowText'
import { useCopiedNotice } from './useCopiedNotice'
import { type ResultsGridProps, useResultsGrid } from './useResultsGrid'
import { WorksheetButton } from './WorksheetButton'
import { openRowsInWorksheet } from './worksheetHandOff'

export const ResultsGrid = (props: ResultsGridProps) => {
  const { resultSet, view, resultsMaximized, onVisualize, onExport, onRerunQuery } = props
  const { columns, rows, totalRowCountEstimate = rows.length } = resultSet
  const { showColumnFilters, columnFilters, columnVisibility, globalFilter } = view
  const grid = useResultsGrid(props)
  const { places, isFiltered, visibleColumns, changeView, active, flushTransformNow } = grid
  const { notice, copy } = useCopiedNotice()
  const showsWorksheets = useRoleStore((state) => state.capabilities.showWorksheets)
  const filterCount = countColumnFilters(view)
  const visibleNames = visibleColumns.map(({ name }) => name)
  const selectedRow = active && places.positionOf(active.row) !== undefined ? rows[active.row] : undefined

  const takenColumns = columns.filter(({ name }) => visibleNames.includes(name))
  const openShown = () =>
    openRowsInWorksheet({
      columns: takenColumns,
      rows: places.pick(rows),
      truncated: isFiltered || resultSet.truncated === true,
      totalAvailableRows: totalRowCountEstimate,
    })
  const openRow = (row: typeof selectedRow) =>
    openRowsInWorksheet(
      {
        columns: takenColumns,
        rows: row ? [row] : [],
        truncated: true,
        totalAvailableRows: totalRowCountEstimate,
      },
      'Selected',
    )
  const handleExportClick = () =>
    onExport?.({
      columns: takenColumns,
      rows: places.pick(rows),
      totalRowCount: isFiltered ? places.count : totalRowCountEstimate,
    })

  const menuOf = (index: LoadedIndex, column: GridColumn): MenuEntries => {
    const row = rows[index]
    if (!row) return []
    const value = column.read(row)
    const filterText = filterTextForCell(value)
    return [
      { label: 'Copy Cell Value', onSelect: () => copy(formatCellRawText(value), 'Copied cell') },
      { label: 'Copy Row (TSV)', onSelect: () => copy(rowAsTsv(row, visibleNames), 'Copied row') },
      { label: 'Copy Row (JSON)', onSelect: () => copy(rowAsJson(row, visibleNames), 'Copied JSON') },
      { kind: 'separator' },
      {
        label: 'Filter by This Value',
        disabled: filterText === undefined,
        onSelect: () =>
          changeView({
            columnFilters: withColumnFilter(columnFilters, column.name, filterText ?? ''),
            showColumnFilters: true,
          }),
      },
      { kind: 'separator' },
      showsWorksheets && { label: 'Send Grid to Worksheet', onSelect: openShown },
      showsWorksheets && { label: 'Send Row to Worksheet', onSelect: () => openRow(row) },
    ]
  }

  return (
    <div className="flex h-full min-h-0 flex-col">
      <Toolbar
        aria-label="Results"
        size="small"
        className="@container h-auto! min-h-9 flex-wrap bg-subtle py-1"
      >
        {props.leftToolbar}
        {isFiltered && (
          <span className="inline-flex h-6 items-center rounded-full border border-hairline bg-surface pl-2.5 text-sm tabular-nums">
            {places.count.toLocaleString()} / {rows.length.toLocaleString()} shown
            <IconButton
              size="small"
              icon={X}
              label="Clear all filters"
              onClick={grid.handleClearAllFilters}
            />
          </span>
        )}
        {props.sqlSyncedFromGrid && (
          <span
            title="SQL query updated with your sort/filter changes"
            className="inline-flex h-6 items-center gap-1.5 rounded-md bg-sky px-2 font-medium text-sky-fg text-sm"
          >
            SQL updated
            {onRerunQuery && (
              <button
                type="button"
                title="Run the updated SQL query against the database"
                className="rounded-sm underline underline-offset-2"
                onClick={() => {
                  flushTransformNow()
                  onRerunQuery()
                }}
              >
                Re-run
              </button>
            )}
          </span>
        )}
        {/* Over its neighbours for a moment: nothing moves when it comes and goes. */}
        <span role="status" className="relative h-6 w-0">
          {notice && (
            <Pill tone="mint" icon={Check} className="absolute z-1 w-max max-w-none shadow-float">
              {notice}
            </Pill>
          )}
        </span>
        <span className="ml-auto flex flex-wrap items-center justify-end gap-0.5">
          <FilterBox
            label="Filter result rows"
            placeholder="Filter rows…"
            clearLabel="Clear search filter"
            icon={Search}
            value={globalFilter}
            onChange={(text) => changeView({ globalFilter: text })}
            onEnter={flushTransformNow}
            className="mr-1 w-36"
          />
          <Button
            size="small"
            variant="quiet"
            icon={ListFilter}
            title="Toggle per-column filter inputs"
            aria-pressed={showColumnFilters}
            className={showColumnFilters || filterCount > 0 ? 'bg-pick' : ''}
            onClick={() => changeView({ showColumnFilters: !showColumnFilters })}
          >
            {filterCount > 0 ? `Filter (${filterCount})` : 'Filter'}
          </Button>
          <ColumnsMenu
            names={columns.map(({ name }) => name)}
            visibleNames={visibleNames}
            visibility={columnVisibility}
            onChange={(visibility) => changeView({ columnVisibility: visibility })}
            onResetWidths={grid.sizing.reset}
          />
          {onVisualize && rows.length > 0 && (
            <Button
              size="small"
              variant="quiet"
              icon={ChartColumn}
              className={iconWhenNarrow}
              title="Visualize results in Zavezaze Veravu"
              onClick={() => onVisualize()}
            >
              Visualize
            </Button>
          )}
          {showsWorksheets && rows.length > 0 && (
            <WorksheetButton
              shownCount={places.count}
              onOpenShown={openShown}
              onOpenSelected={selectedRow && (() => openRow(selectedRow))}
            />
          )}
          {onExport && rows.length > 0 && (
            <Button
              size="small"
              variant="quiet"
              icon={Download}
              title="Export"
              className={iconWhenNarrow}
              onClick={handleExportClick}
            >
              Export
            </Button>
          )}
          <ResultsHeightButton maximized={resultsMaximized} onToggle={props.onToggleMaximize} />
        </span>
      </Toolbar>
      <ResultsTable
        rows={rows}
        places={places}
        columns={grid.placedColumns}
        active={active}
        onActivate={grid.setActive}
        copy={copy}
        menuOf={menuOf}
        headHeight={showColumnFilters ? 2 * HEAD_ROW_HEIGHT : HEAD_ROW_HEIGHT}
        head={(placed) => (
          <ResultsHead
            columns={placed}
            canHide={visibleColumns.length > 1}
            view={view}
            onViewChange={changeView}
            onEnter={flushTransformNow}
            onResize={grid.sizing.resize}
            onAutoFit={grid.sizing.autoFit}
          />
        )}
        empty={
          <p className="p-6 text-center text-secondary">
            {isFiltered ? 'No rows match your active filters.' : 'Query returned 0 rows.'}
            {isFiltered && (
              <Button size="small" className="ml-3" onClick={grid.handleClearAllFilters}>
                Clear filters
              </Button>
            )}
          </p>
        }
      />
    </div>
  )
}
