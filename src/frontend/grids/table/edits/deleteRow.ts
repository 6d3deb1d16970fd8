/*
 * Previews and runs the deletion of one row, found by its primary key. After a success the row
 * leaves the loaded page first, then the page is filled up from the database, and a toast names
 * the row. The target tells whether the grid still shows the page that the delete began on; if it
 * doesn't, the grid's rows are left alone.
 */
import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { extendPage } from '@/frontend/state/workbench/tableGrid/gridRows'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { RowValues } from '@/shared/data/cellValue'
import { formatCellRawText } from '@/shared/grid/rows/cellText'
import type { Failure, Outcome } from '@/shared/outcome'
import { formatRowKeySummary, hasKey } from './rowKey'
import { replyOrFailure, type WriteTarget } from './writeTarget'

export const previewDeleteRow = async (
  { ref }: WriteTarget,
  primaryKeyValues: RowValues,
): Promise<{ ok: true; sqlPreview: string } | Failure> => {
  const reply = await replyOrFailure(workbench.schema.previewDeleteRow({ ...ref, primaryKeyValues }))
  return reply.ok ? reply : { ok: false, error: reply.error || 'Could not generate DELETE preview' }
}

/**
 * A key of one column reads as "#" and its value. A key of several columns, or a single NULL, gets
 * the longer summary.
 */
const nameRow = (key: RowValues) => {
  const [only, ...more] = Object.values(key)
  return more.length === 0 && only !== null ? `#${formatCellRawText(only)}` : formatRowKeySummary(key)
}

/** The first row of the next page has moved up into this one: left out here, it would be on neither. */
const takeInNextRow = async ({ ref, current, change, isSamePage }: WriteTarget): Promise<void> => {
  const { limit = 0, page = 1, sortBy, result } = current() ?? {}
  const shown = result?.resultSets[0]
  // Nothing to fetch if no rows follow, or if the page is full already.
  if (!shown?.truncated || shown.rows.length >= limit) return
  // With one row to a page, the page number is the row's position. On page 2 of 50 rows this asks
  // for row 100, which was row 101 before the delete.
  const last = { ...ref, sortBy, limit: 1, page: page * limit }
  // A failed request leaves the page one row short, but the delete itself still counts as a
  // success.
  const next = (await workbench.schema.previewTable(last).catch(() => undefined))?.resultSets[0]
  // Read again, since the grid may have changed while the request ran.
  const now = current()?.result
  if (next && now && isSamePage()) change({ result: extendPage(now, next) })
}

/** A returned failure may be tried again. Any other result is shown in a toast. */
export const deleteRow = async (target: WriteTarget, primaryKeyValues: RowValues): Promise<Outcome> => {
  const reply = await replyOrFailure(workbench.schema.deleteRow({ ...target.ref, primaryKeyValues }))
  if (!reply.ok) return { ok: false, error: reply.error || 'Failed to delete row' }

  // Reported as done, not as a failure: trying again wouldn't find the row either.
  if (reply.rowsAffected === 0) {
    showToast(
      `Row (${nameRow(primaryKeyValues)}) was not found: nothing was deleted\n` +
        'Someone else may have deleted the row or changed its key.',
      'error',
    )
    if (target.isSamePage()) void target.reload()
    return { ok: true }
  }

  const rows = (target.isSamePage() && target.current()?.result?.resultSets[0]?.rows) || []
  // Looked up by key after the reply, as positions may have shifted meanwhile. Gives -1 if the row
  // is no longer on the page.
  const rowIndex = rows.findIndex((row) => hasKey(row, primaryKeyValues))
  if (rowIndex >= 0) useWorkbenchStore.getState().removeTableGridRow(target.session.table.fullName, rowIndex)
  // Has to follow the removal: before it, a full page would look as if it had no room.
  await takeInNextRow(target)
  showToast(`Deleted row (${nameRow(primaryKeyValues)})`, 'success')
  return { ok: true }
}
