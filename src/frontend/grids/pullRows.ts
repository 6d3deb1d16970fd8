/*
 * Fetches up to a limit of rows from a source and reduces the answer to the fields a worksheet
 * takes. Refused and thrown failures end alike, in a toast and undefined.
 */
import { reportFailure } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { watchConnection } from '@/frontend/state/workbench/connections/watchConnection'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { WorksheetSourceRequest } from '@/shared/worksheets/worksheetSource'

const PULLED_ROWS = 10_000

/** A source's first rows, for a worksheet. Undefined after a reported failure or another connection. */
export const pullRows = async (
  source: WorksheetSourceRequest,
  maxRows = PULLED_ROWS,
  failure = 'Failed to pull rows for Worksheet',
) => {
  // Must be taken before the fetch, as it compares the connection then with the one after the
  // wait.
  const isSameConnection = watchConnection(useWorkbenchStore.getState)
  try {
    const pulled = await workbench.worksheets.fetchSource({ ...source, maxRows }, maxRows)
    if (!isSameConnection()) return undefined
    if (!pulled.ok) return void reportFailure(pulled.error, failure)
    const { columns, rows, truncated, totalAvailableRows } = pulled
    return { columns, rows, truncated, totalAvailableRows }
  } catch (error) {
    // A failure of a connection left meanwhile stays silent.
    if (isSameConnection()) reportFailure(error, failure)
    return undefined
  }
}
