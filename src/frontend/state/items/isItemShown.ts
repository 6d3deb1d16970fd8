/*
 * Compares an item with the workspace state passed in and reads no store itself. Insights and
 * worksheets need the matching view as well as the id, while tables and routines go by the
 * selection alone.
 */
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { type ExplorerItem, getItemId } from './explorerItem'

type Place = Pick<WorkbenchState, 'activeView' | 'activeWorksheetId' | 'selectedTable' | 'selectedRoutine'>

/** Whether the workspace shows the item at the moment. */
export const isItemShown = (item: ExplorerItem, place: Place, activeInsightId: string | null): boolean => {
  const { activeView, activeWorksheetId, selectedTable, selectedRoutine } = place
  switch (item.kind) {
    case 'insight':
      return activeView === 'insights' && activeInsightId === item.insight.id
    case 'worksheet':
      return activeView === 'worksheet' && activeWorksheetId === item.worksheet.id
    case 'table':
    case 'view':
      return selectedTable?.fullName === getItemId(item)
    case 'procedure':
    case 'function':
    case 'trigger':
      // Compares by reference: an equal routine object from a reloaded catalog does not match.
      return selectedRoutine === item.routine
    default:
      // Saved queries and local files end up here.
      return false
  }
}
