import { create } from 'zustand'
import { editGraph } from '@/frontend/designer/visualQuery'
import { showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { placeInRow } from '@/shared/designer/addCanvasTable'
import { addJoin, areJoined, type CardColumn } from '@/shared/designer/graphEdits'
import type { QueryGraphTable } from '@/shared/designer/queryGraphIr'

interface CanvasState {
  /** Raised whenever the user asks for a layout, so that the canvas brings it into view. */
  layoutNumber: number
  /** The column from which a join has been begun with the keyboard. */
  joinStart: CardColumn | null
}

export const useCanvasStore = create<CanvasState>(() => ({ layoutNumber: 0, joinStart: null }))

/** Moves cards. The query stays the same, and so does its SQL. */
export const moveCards = (
  place: (table: QueryGraphTable, index: number) => QueryGraphTable['position'] | undefined,
): void => {
  const { wizardIr, moveWizardTables } = useWorkbenchStore.getState()
  const moved = wizardIr.tables.map((table, index) => {
    const position = place(table, index) ?? table.position
    return position.x === table.position.x && position.y === table.position.y ? table : { ...table, position }
  })
  if (moved.some((table, index) => table !== wizardIr.tables[index])) moveWizardTables(moved)
}

export const handleAutoLayout = (): void => {
  moveCards((_, index) => placeInRow(index))
  useCanvasStore.setState(({ layoutNumber }) => ({ layoutNumber: layoutNumber + 1 }))
}

/** Joins two columns of different cards, unless they are joined already. */
export const handleCreateColumnJoin = (source: CardColumn, target: CardColumn): void => {
  const { wizardIr } = useWorkbenchStore.getState()
  const [from, to] = [source, target].map(({ tableId }) => wizardIr.tables.find(({ id }) => id === tableId))
  if (!from || !to || from === to || areJoined(wizardIr, source, target)) return
  editGraph((ir) => addJoin(ir, source, target))
  showToast(`Joined ${from.name}.${source.columnName} → ${to.name}.${target.columnName}`, 'success')
}

/** What a drag does, in two key presses: the first picks a column up, the second puts it on another card's. */
export const joinByKey = (column: CardColumn): void => {
  const { joinStart } = useCanvasStore.getState()
  const isEnd = joinStart !== null && joinStart.tableId !== column.tableId
  useCanvasStore.setState({ joinStart: isEnd ? null : column })
  if (isEnd) handleCreateColumnJoin(joinStart, column)
  else showToast(`Press J on another table's column to join it to ${column.columnName}`)
}
