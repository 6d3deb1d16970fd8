import { refreshSources } from '@/frontend/federation/freshSources'
import { workbench } from '@/frontend/shell/workbench'
import { useWorksheetStore, watchWorkbook } from '@/frontend/worksheets/worksheetStore'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { applySourceRefresh, type SourceRefreshOutcome } from '@/shared/worksheets/sourceRefresh'
import { mutateWorkbook, settledScene } from './mutateWorkbook'
import { type Scene, updateSession } from './scene'

const REFRESHED_ROWS = 10_000
const REFRESH_FAILED = 'Failed to refresh source data'

export type RefreshOutcome =
  | ({ kind: 'refreshed' } & Pick<
      SourceRefreshOutcome,
      'rowCount' | 'truncated' | 'removedColumns' | 'restoredCells' | 'goneRows' | 'leftBehind' | 'uncertain'
    > & {
        /** What a sandbox couldn't read again. */
        unread: string | null
      })
  | { kind: 'failed'; message: string }
  /** The workbook is no longer open. */
  | { kind: 'gone' }

/** The shown sheet if it has a source, else the first that has. */
export const findSourceSheet = ({ workbook, sheet }: Scene): OpenSheet | undefined =>
  [sheet, ...workbook.sheets].find(({ sourceBinding }) => sourceBinding)

/** Someone may be typing when the rows arrive: half a text must not be committed, nor its cell move away. */
const untilNothingIsTyped = (id: string): Promise<void> =>
  new Promise((resolve) => {
    const check = () => {
      if (useWorksheetStore.getState().sessions[id]?.editing) return
      stop()
      resolve()
    }
    const stop = useWorksheetStore.subscribe(check)
    check()
  })

/** Applies the new rows to the workbook as it is when they arrive. */
export const refreshSourceData = async (id: string): Promise<RefreshOutcome> => {
  const scene = settledScene(id)
  if (!scene) return { kind: 'gone' }
  const sheet = findSourceSheet(scene)
  if (!sheet?.sourceBinding)
    return { kind: 'failed', message: 'No database snapshot bound to this worksheet' }
  const stillOpen = watchWorkbook(id)
  updateSession(id, { refreshing: sheet.id })
  try {
    // A larger snapshot keeps its size: with fewer rows, the user's cells beside them would go too.
    const maxRows = Math.max(REFRESHED_ROWS, sheet.sourceBinding.rowCount)
    const unread = await refreshSources(sheet.sourceBinding.connectionId)
    const reply = await workbench.worksheets.fetchSource(sheet.sourceBinding, maxRows)
    await untilNothingIsTyped(id)
    if (!stillOpen()) return { kind: 'gone' }
    if (!reply.ok) return { kind: 'failed', message: reply.error || REFRESH_FAILED }
    let outcome: RefreshOutcome = { kind: 'gone' }
    // Only from now on may a change reach the source cells: this one.
    updateSession(id, { refreshing: null })
    mutateWorkbook(id, `Refresh Source Data (${reply.rows.length} rows)`, ({ workbook }) => {
      const refreshed = applySourceRefresh({ ...reply, workbook, sheetId: sheet.id })
      outcome = { kind: 'refreshed', ...refreshed, unread }
      return refreshed
    })
    return outcome
  } catch (error) {
    return stillOpen()
      ? { kind: 'failed', message: extractErrorMessage(error) || REFRESH_FAILED }
      : { kind: 'gone' }
  } finally {
    if (stillOpen()) updateSession(id, { refreshing: null })
  }
}
