import type { RefreshOutcome } from '@/frontend/worksheets/actions/refreshSourceData'
import { formatCount, formatCountOf } from '@/shared/counts'

type Refreshed = Extract<RefreshOutcome, { kind: 'refreshed' }>

/** The columns and rows that the refresh couldn't update: figures based on them are outdated. */
const describeLosses = ({ removedColumns, goneRows, truncated }: Refreshed): string[] => {
  const names = removedColumns.map((name) => `"${name}"`).join(', ')
  const [column, its] = removedColumns.length === 1 ? ['column', 'its'] : ['columns', 'their']
  const [is, are] = [removedColumns.length, goneRows?.count].map((count) => (count === 1 ? 'is' : 'are'))
  const fate = truncated ? 'no longer among the rows that were read' : 'gone at the source'
  return [
    ...(names ? [`The ${column} ${names} ${is} gone at the source: ${its} last values stay.`] : []),
    ...(goneRows
      ? [
          `${formatCountOf(goneRows.count, 'row')} with notes, or read by formulas, ${are} ${fate} and kept on the sheet "${goneRows.sheetName}".`,
        ]
      : []),
  ]
}

export const describeRefresh = (outcome: Refreshed): { text: string; tone: 'success' | 'info' } => {
  const losses = describeLosses(outcome)
  const lines = [
    `Refreshed snapshot (${formatCount(outcome.rowCount)} rows) — formulas recalculated`,
    ...losses,
    ...(outcome.truncated ? ['The source holds more rows than the snapshot.'] : []),
  ]
  return { text: lines.join('\n'), tone: losses.length > 0 ? 'info' : 'success' }
}
