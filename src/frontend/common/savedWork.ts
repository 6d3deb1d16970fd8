/*
 * Gathers the queries, insights and worksheets saved under one id, and words their numbers as a
 * sentence to show before a deletion. The lists are fetched side by side, and each catches its own
 * failure, so one that fails doesn't reject the whole.
 */
import { reportFailedList } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { countOf } from '@/shared/counts'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { once } from '@/shared/once'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'

/** What belongs to a connection or to a sandbox, and is deleted with it. */
interface SavedWork {
  queries: SavedQuery[]
  insights: InsightRecord[]
  worksheets: WorksheetSummary[]
}

export const listSavedWork = async (connectionId: string): Promise<SavedWork> => {
  // Drafts and worksheets share one `catch`: if either call fails, neither is counted.
  const [queries, insights, worksheets] = await Promise.all([
    workbench.savedQueries.list(connectionId).catch(reportFailedList('saved queries', [])),
    workbench.insights.list(connectionId).catch(reportFailedList('insights', [])),
    Promise.all([workbench.worksheets.listDrafts(connectionId), workbench.worksheets.list(connectionId)])
      .then((lists) => lists.flat())
      .catch(reportFailedList('worksheets', [])),
  ])
  return { queries, insights, worksheets }
}

const getList = once(() => new Intl.ListFormat('en'))

/** "2 saved queries, 1 insight, and 3 worksheets go with it."; empty when there is nothing. */
export const tellWhatGoesAlong = ({ queries, insights, worksheets }: SavedWork): string => {
  const kinds = [
    [queries.length, 'saved query', 'saved queries'],
    [insights.length, 'insight', 'insights'],
    [worksheets.length, 'worksheet', 'worksheets'],
  ] as const
  // An empty array adds nothing in `flatMap`, so kinds without items leave no phrase.
  const counts = kinds.flatMap(([count, one, several]) => (count > 0 ? countOf(count, one, several) : []))
  const total = queries.length + insights.length + worksheets.length
  // The verb follows the total, not the number of kinds: one insight "goes", one query and one
  // insight "go".
  return total > 0 ? `${getList().format(counts)} ${total === 1 ? 'goes' : 'go'} with it.` : ''
}
