/*
 * Draws one column of a table card as a row that can be ticked, dragged, dropped on and joined
 * from the keyboard. Ticking edits the graph directly, while a drop or the J key hands a pair of
 * table id and column name to the canvas store, which makes the join. Lines pulled from the row's
 * handles take another way, through the canvas's own connect handler.
 */
import { KeyRound } from 'lucide-react'
import { type DragEvent, type KeyboardEvent, type MouseEvent, memo, useState } from 'react'
import { isLeaving, readDragData } from '@/frontend/common/dragData'
import { editGraph } from '@/frontend/designer/visualQuery'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { cx } from '@/frontend/ui/cx'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import { toggleColumn } from '@/shared/designer/graphEdits'
import { handleCreateColumnJoin, joinByKey, useCanvasStore } from './canvasStore'
import { formatShortDataType, type ShownColumn } from './cardColumns'
import { toFlowId } from './flowRecords'
import { Handles } from './Handles'

/**
 * A type of its own tells column drags from table drags. Keep it in lower case: browsers
 * lower-case the types they store, and the `includes` test below is exact.
 */
const COLUMN_DRAG_MIME = 'application/fenwyx-column'

const carriesColumn = ({ dataTransfer }: DragEvent) => dataTransfer.types.includes(COLUMN_DRAG_MIME)

/** A press on a handle draws a line, and must not pick the row up. */
const keepFromRow = (event: MouseEvent) => event.preventDefault()

const BADGE = 'flex h-3.5 shrink-0 items-center gap-0.5 rounded-sm px-0.75 font-semibold text-[9px]'

interface ColumnRowProps {
  tableId: string
  column: ShownColumn
  isSelected: boolean
  /**
   * Whether a join uses this column. When false, the `data-connected` attribute is left out
   * altogether rather than written as "false".
   */
  isConnected: boolean
}

/** Ticked, it joins the grid; dragged onto a column of another card, it joins the two tables. */
export const ColumnRow = memo(({ tableId, column, isSelected, isConnected }: ColumnRowProps) => {
  const { name: columnName, dataType, isPrimaryKey, isForeignKey } = column
  const own = { tableId, columnName }
  const [isDropTarget, setIsDropTarget] = useState(false)
  // The selector yields a boolean, so moving the join start redraws the row that loses it and the
  // row that gains it, not the whole card.
  const isJoinStart = useCanvasStore(
    ({ joinStart }) => joinStart?.tableId === tableId && joinStart.columnName === columnName,
  )
  const isKey = isPrimaryKey || isForeignKey

  const onDrop = (event: DragEvent) => {
    // Other drags go on untouched, so a table dropped over a row still reaches the pane's handler.
    if (!carriesColumn(event)) return
    event.preventDefault()
    setIsDropTarget(false)
    const dragged = readDragData(event.dataTransfer, COLUMN_DRAG_MIME)
    // The payload comes back from text, so both fields are checked before they count as a column.
    if (typeof dragged.tableId === 'string' && typeof dragged.columnName === 'string') {
      handleCreateColumnJoin({ tableId: dragged.tableId, columnName: dragged.columnName }, own)
    }
  }
  const onKeyDown = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) => {
    // Escape gives up a join begun by key. J works with Caps Lock or Shift too, but combinations
    // with Ctrl, Meta or Alt stay with the browser.
    if (key === 'Escape') useCanvasStore.setState({ joinStart: null })
    else if (key.toLowerCase() === 'j' && !ctrlKey && !metaKey && !altKey) joinByKey(own)
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: J on its check box does what the drag does
    <div
      draggable
      title="Drag column onto another table's column to create a join"
      data-connected={isConnected || undefined}
      className={cx(
        'column-row relative flex h-6.25 items-center gap-1.5 rounded-md px-1.5 text-sm',
        isDropTarget || isJoinStart ? 'inset-ring inset-ring-warm bg-warm-soft' : 'hover:bg-hover',
      )}
      onDragStart={({ dataTransfer }) => {
        // This must agree with the `dropEffect` set in dragover, or the browser refuses the drop.
        dataTransfer.effectAllowed = 'link'
        dataTransfer.setData(COLUMN_DRAG_MIME, JSON.stringify(own))
      }}
      onDragOver={(event) => {
        if (!carriesColumn(event)) return
        event.preventDefault()
        event.dataTransfer.dropEffect = 'link'
        setIsDropTarget(true)
      }}
      onDragLeave={(event) => isLeaving(event) && setIsDropTarget(false)}
      onDrop={onDrop}
    >
      <Checkbox
        aria-label={columnName}
        aria-keyshortcuts="J"
        className="min-w-0 flex-1"
        checked={isSelected}
        onChange={() => editGraph((ir) => toggleColumn(ir, tableId, columnName))}
        onKeyDown={onKeyDown}
      >
        <span className="flex h-5 items-center gap-1">
          {isPrimaryKey && (
            <span className={cx(BADGE, 'bg-sky text-sky-fg')}>
              <KeyRound className="size-2.25" />
              PK
            </span>
          )}
          {isForeignKey && <span className={cx(BADGE, 'bg-warm-soft text-amber-fg')}>FK</span>}
          <TruncateMiddle className={isKey ? 'font-semibold' : isSelected ? 'font-medium' : 'text-secondary'}>
            {columnName}
          </TruncateMiddle>
        </span>
      </Checkbox>
      <span className="shrink-0 font-mono text-2xs text-muted empty:hidden">
        {formatShortDataType(dataType)}
      </span>
      <Handles id={toFlowId(columnName)} onMouseDown={keepFromRow} />
    </div>
  )
})
