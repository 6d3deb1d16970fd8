/*
 * Follows a scorecard metric's link by looking up its id among the saved insights, saved queries
 * or worksheets and handing the item found to the workbench store. Both stores are read at the
 * moment of the call, so the lookup sees the current lists.
 */
import { showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { ScorecardDrillTarget } from '@/shared/insights/scorecard/scorecardDrillTarget'
import { findInsightScope } from './insightScope'

/** Opens the saved item that a metric links to, or says that it is gone. False for a metric without such a link. */
export const openDrillLink = (target: ScorecardDrillTarget | undefined): boolean => {
  const workspace = useWorkbenchStore.getState()
  const { savedInsights, savedQueries } = findInsightScope()
  // Returns true for a missing item too, since the toast has already answered the click. Opening
  // isn't awaited, so true doesn't mean that the item is open. The stored name serves the message
  // alone, with the id in its place if it is empty.
  const follow = <Item extends { id: string }>(
    items: Item[],
    link: { noun: string; id: string; name: string | undefined },
    open: (item: Item) => Promise<void>,
  ) => {
    const item = items.find(({ id }) => id === link.id)
    if (item) void open(item)
    else showToast(`Linked ${link.noun} "${link.name || link.id}" was not found.`)
    return true
  }
  switch (target?.kind) {
    case 'insight':
      return follow(
        savedInsights,
        { noun: 'insight', id: target.insightId, name: target.insightNameSnapshot },
        (insight) => workspace.openSavedInsightInTab(insight),
      )
    case 'saved_query':
      return follow(
        savedQueries,
        { noun: 'saved query', id: target.savedQueryId, name: target.queryNameSnapshot },
        (query) => workspace.openSavedQuery(query, true),
      )
    case 'worksheet':
      return follow(
        workspace.savedWorksheets,
        { noun: 'worksheet', id: target.worksheetId, name: target.worksheetNameSnapshot },
        workspace.openSavedWorksheet,
      )
    default:
      return false
  }
}
