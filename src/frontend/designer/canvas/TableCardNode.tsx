/*
 * Draws a table of the graph as a card: a header with its name and alias over rows of columns.
 * React Flow passes in little more than the node's id; the table, its ticks and its joins are read
 * from the store and combined with the catalog. A tall table is split into pinned rows and a
 * scrolling list that draws just the rows in its window. React Flow remembers where handles were,
 * so whenever rows shift it must be told to measure again, or lines would end at the old places.
 */
import { type NodeProps, useReactFlow, useUpdateNodeInternals } from '@xyflow/react'
import { Braces, Table2, X } from 'lucide-react'
import { memo, type ReactNode, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { takeOutTable, useWizardCatalog } from '@/frontend/designer/visualQuery'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Truncate } from '@/frontend/ui/Truncate'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import { useRowWindow } from '@/frontend/ui/useRowWindow'
import { listTicks } from '@/shared/designer/graphEdits'
import type { QueryGraphTable } from '@/shared/designer/queryGraphIr'
import { sameName } from '@/shared/sql/sameName'
import { ColumnRow } from './ColumnRow'
import {
  CARD_WIDTH,
  keepInSight,
  listHeights,
  maxCardHeight,
  TABLE_ROW_HEIGHT_EST_PX,
} from './canvasGeometry'
import { moveCards } from './canvasStore'
import { findConnectedColumns, listCardColumns, type ShownColumn, TALL_TABLE_THRESHOLD } from './cardColumns'
import { type CardNode, fromFlowId, HEADER_HANDLE, toFlowId } from './flowRecords'
import { Handles } from './Handles'

/** Has the canvas look again where a card's handles are, whenever `layout` is another text. */
const useMeasuredHandles = (tableId: string, layout: string) => {
  const updateNodeInternals = useUpdateNodeInternals()
  const measure = () => updateNodeInternals(toFlowId(tableId))
  // The text serves only as a trigger. The effect event keeps `measure`, which is new on each
  // render, out of the dependencies.
  const onLayout = useEffectEvent((_layout: string) => measure())
  useEffect(() => onLayout(layout), [layout])
  return measure
}

/**
 * The badge already marks a derived table, so the ending is cut from its name: "totals (Subquery)"
 * reads "totals". The schema is left out when it is missing or `main`.
 */
const CardHeader = ({ table }: { table: QueryGraphTable }) => {
  const { schema, name, alias, subquerySql } = table
  // Only undefined means an ordinary table; an empty subquery text would still count as derived.
  const isDerived = subquerySql !== undefined
  const Icon = isDerived ? Braces : Table2
  return (
    <header
      title={isDerived ? `Derived Subquery:\n${subquerySql}` : undefined}
      className="relative flex h-9 items-center gap-1.5 rounded-t-[inherit] border-line border-b bg-sky pr-1 pl-3"
    >
      <Icon className="text-accent" />
      <span className="flex min-w-0">
        {schema && schema !== 'main' && (
          <Truncate className="shrink-1000000 text-muted">{`${schema}.`}</Truncate>
        )}
        <TruncateMiddle className="font-semibold">
          {isDerived ? name.replace(/ \(Subquery\)$/, '') : name}
        </TruncateMiddle>
      </span>
      {isDerived && (
        <span className="rounded-sm bg-amber px-1 font-medium text-2xs text-amber-fg">Subquery</span>
      )}
      <Truncate className="max-w-14 shrink-0 rounded-sm bg-pick px-1 font-mono text-2xs text-secondary">
        {alias}
      </Truncate>
      <IconButton
        icon={X}
        size="small"
        label={`Remove ${name}`}
        className="nodrag ml-auto"
        onClick={() => takeOutTable(table)}
      />
      <Handles id={HEADER_HANDLE} isConnectable={false} className="invisible" />
    </header>
  )
}

interface ScrollingColumnsProps {
  tableId: string
  columns: ShownColumn[]
  /**
   * How many rows stand above the list. They take up card height and belong to the footer's total.
   */
  pinnedCount: number
  /**
   * In the window pixels that the canvas pane reckons with, page zoom included.
   */
  paneHeight: number
  renderRow: (column: ShownColumn) => ReactNode
}

const ScrollingColumns = ({
  tableId,
  columns,
  pinnedCount,
  paneHeight,
  renderRow,
}: ScrollingColumnsProps) => {
  const flow = useReactFlow()
  const [isExpanded, setIsExpanded] = useState(false)
  const scroller = useRef<HTMLDivElement>(null)
  // The inner box gets the height of the whole list and is padded down to the first drawn row. If
  // rows were 25 pixels high, row 40 would start at 1000, and the scroll bar would behave as if
  // all rows were there.
  const { height, shownRows } = useRowWindow(scroller, {
    count: columns.length,
    rowHeight: () => TABLE_ROW_HEIGHT_EST_PX,
  })
  const { compact, expanded, canExpand, expandedCard } = listHeights(pinnedCount, maxCardHeight(paneHeight))
  // Going from "40 12" to "41 12" means other rows are drawn, so the handles are measured again. A
  // scroll within one row leaves this text alone, which is why the end of a scroll measures as
  // well.
  const measure = useMeasuredHandles(tableId, `${shownRows[0]?.index} ${shownRows.length}`)
  const toggle = () => {
    setIsExpanded(!isExpanded)
    // `isExpanded` still holds the value from before the click, so this returns when the list is
    // being made compact; a shrinking card needs no new place.
    if (isExpanded) return
    // A grown card could reach below the pane. It is placed by its coming height, since the
    // measured one is still the compact one, and undefined leaves the other cards where they are.
    moveCards(({ id, position }) =>
      id === tableId ? keepInSight(position, flow.getViewport(), paneHeight, expandedCard) : undefined,
    )
  }
  return (
    <>
      <div
        ref={scroller}
        className={cx(
          'scrolling-columns nowheel overflow-y-auto overscroll-contain px-1.5',
          pinnedCount > 0 && 'border-line border-t',
        )}
        style={{ maxHeight: isExpanded ? expanded : compact }}
        onScrollEnd={measure}
      >
        <div style={{ height, paddingTop: shownRows[0]?.start }}>
          {shownRows.flatMap(({ index }) => columns[index] ?? []).map(renderRow)}
        </div>
      </div>
      <footer className="flex h-6.5 items-center justify-between border-line border-t pr-1.5 pl-3 text-muted text-xs tabular-nums">
        {pinnedCount + columns.length} cols · scroll
        {canExpand && (
          <button
            type="button"
            className="rounded-sm px-1.5 py-0.5 font-medium text-accent hover:bg-hover"
            onClick={toggle}
          >
            {isExpanded ? 'Compact' : 'Expand'}
          </button>
        )}
      </footer>
    </>
  )
}

const CardBody = ({ table, paneHeight }: { table: QueryGraphTable; paneHeight: number }) => {
  const catalog = useWizardCatalog()
  const joins = useWorkbenchStore((state) => state.wizardIr.joins)
  const columns = useMemo(() => listCardColumns(table, joins, catalog), [table, joins, catalog])
  // `useShallow` compares the ticks one by one, so edits that leave this table's ticks as they
  // were don't redraw the card through this selector.
  const ticks = useWorkbenchStore(useShallow(({ wizardIr }) => listTicks(wizardIr, table)))
  const connected = findConnectedColumns(table.id, joins)
  const isAmong = (names: string[], column: ShownColumn) => names.some((name) => sameName(name, column.name))
  // A table with exactly the threshold's number of columns still shows them all.
  const isTall = columns.length > TALL_TABLE_THRESHOLD
  // In a tall table, keys and joined columns stay pinned, so a joined row is drawn however far the
  // list is scrolled. Of 60 columns, were that over the threshold, with one primary key, two
  // foreign keys and one other joined column, 4 are pinned and 56 scroll.
  const isPinned = (column: ShownColumn) =>
    !isTall || column.isPrimaryKey || column.isForeignKey || isAmong(connected, column)
  const pinned = columns.filter(isPinned)
  // Joining an ordinary column of a tall table moves its row up among the pinned ones and shifts
  // those after it, so the names serve as the layout text.
  useMeasuredHandles(table.id, pinned.map(({ name }) => name).join('\n'))
  const renderRow = (column: ShownColumn) => (
    <ColumnRow
      key={column.name}
      tableId={table.id}
      column={column}
      isSelected={isAmong(ticks, column)}
      isConnected={isAmong(connected, column)}
    />
  )
  return (
    <div className="nodrag nopan cursor-default">
      {pinned.length > 0 && <div className="p-1.5 py-1">{pinned.map(renderRow)}</div>}
      {columns.length === 0 && <p className="px-3 py-2 text-muted text-sm">No known columns</p>}
      {isTall && (
        <ScrollingColumns
          tableId={table.id}
          columns={columns.filter((column) => !isPinned(column))}
          pinnedCount={pinned.length}
          paneHeight={paneHeight}
          renderRow={renderRow}
        />
      )}
    </div>
  )
}

/** A card looks the same wherever it stands, so a drag doesn't draw it anew. */
const ANYWHERE = { x: 0, y: 0 }

const Card = memo(({ tableId, paneHeight }: { tableId: string; paneHeight: number }) => {
  // Moving a card changes its position in the store. With the position swapped for one shared
  // object, the shallow comparison sees no difference and the contents are not drawn again.
  // Nothing below this point may therefore rely on `table.position`, and `ANYWHERE` must stay a
  // single constant.
  const table = useWorkbenchStore(
    useShallow(({ wizardIr }) => {
      // The table may be gone from the graph while its node is still there; the card is then drawn
      // empty.
      const found = wizardIr.tables.find(({ id }) => id === tableId)
      return found && { ...found, position: ANYWHERE }
    }),
  )
  return (
    table && (
      <>
        <CardHeader table={table} />
        <CardBody table={table} paneHeight={paneHeight} />
      </>
    )
  )
})

/**
 * Selecting or dragging redraws only this frame: `Card` is memoized on the table id and the pane
 * height, which neither of them changes.
 */
export const TableCardNode = ({ id, data, selected, dragging }: NodeProps<CardNode>) => (
  <div
    className={cx(
      'table-card rounded-xl border bg-surface text-strong transition-shadow',
      selected ? 'border-accent ring-3 ring-accent/15' : 'border-hairline',
      dragging ? 'shadow-float' : 'shadow-card',
    )}
    style={{ width: CARD_WIDTH }}
  >
    <Card tableId={fromFlowId(id)} paneHeight={data.paneHeight} />
  </div>
)
