import type { RefreshOutcome } from '@/frontend/worksheets/actions/refreshSourceData'
import { formatCountOf, plural } from '@/shared/counts'

type Refreshed = Extract<RefreshOutcome, { kind: 'refreshed' }>

/** What can no longer be as the user left it: the figures that need it are of an earlier day. */
const describeLosses = ({ removedColumns, goneRows }: Refreshed): string[] => {
  const names = removedColumns.map((name) => `"${name}"`).join(', ')
  const columns = plural(removedColumns.length, 'column')
  const [is, its] = removedColumns.length === 1 ? ['is', 'its'] : ['are', 'their']
  return [
    ...(names ? [`The ${columns} ${names} ${is} gone at the source: ${its} last values stay.`] : []),
    ...(goneRows
      ? [
          `${formatCountOf(goneRows.count, 'row')} with notes, or read by formulas, ${plural(goneRows.count, 'is', 'are')} gone at the source and kept on the sheet "${goneRows.sheetName}".`,
        ]
      : []),
  ]
}

export const describeRefresh = (outcome: Refreshed): { text: string; tone: 'success' | 'info' } => {
  const losses = describeLosses(outcome)
  const lines = [
    `Refreshed snapshot (${outcome.rowCount.toLocaleString()} rows) — formulas recalculated`,
    ...losses,
    ...(outcome.truncated ? ['The source holds more rows than the snapshot.'] : []),
  ]
  return { text: lines.join('\n'), tone: losses.length > 0 ? 'info' : 'success' }
}
