import { pageRange } from '@/frontend/grids/table/pageRange'
import { type TableColumn, tableColumns } from '@/frontend/grids/table/tableColumns'
import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { refusesOtherRows } from '@/frontend/state/workbench/tableGrid/gridSessions'
import type {
  DraftCellState,
  DraftRow,
  TableGridSession,
} from '@/frontend/state/workbench/tableGrid/tableGridSession'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { plural } from '@/shared/counts'
import type { RowValues } from '@/shared/data/cellValue'
import type { InsertRowRequest } from '@/shared/data/rowEdits'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'
import { sameName } from '@/shared/sql/sameName'
import { confirmNumber } from './confirmNumber'
import { draftCellOf, findMissingColumns, valuesOfDraft, withDraftCell } from './draftRow'
import { findWriteTarget, replyOrFailure, type WriteTarget } from './writeTarget'

const { getState: get } = useWorkbenchStore

const columnsOf = ({ result, table }: TableGridSession) =>
  tableColumns(result?.resultSets[0]?.columns ?? [], table)

const setDraft = ({ current }: WriteTarget, draftRow: DraftRow) => {
  const session = current()
  if (session) get().setUnsavedRowChanges(session.table.fullName, { ...session.unsaved, draftRow })
}

/** A draft that is on its way to the database stays as it is. */
const findIdleTarget = (fullName: string) => {
  const target = findWriteTarget(fullName)
  return target?.session.isInserting ? undefined : target
}

/** Without a state the cell is left to the database. */
export const setDraftCell = (fullName: string, column: string, cell: DraftCellState | undefined): void => {
  const target = findIdleTarget(fullName)
  if (!target) return
  const { unsaved, draftFailure } = target.session
  setDraft(target, withDraftCell(unsaved.draftRow, column, cell))
  if (draftFailure)
    target.change({ draftFailure: { columns: draftFailure.columns.filter((other) => other !== column) } })
}

/** Returns whether the draft is gone. */
export const discardDraftRow = (fullName: string): boolean => {
  const target = findIdleTarget(fullName)
  if (!target) return false
  setDraft(target, {})
  target.change({ draftFailure: undefined })
  return true
}

/** The message is in the session. `column` is the first one to correct. */
interface Refusal {
  kind: 'refused'
  column: string | undefined
}

const refuse = (target: WriteTarget, message: string, columns: string[] = []): Refusal => {
  target.change({ draftFailure: { message, columns } })
  return { kind: 'refused', column: columns[0] }
}

/** Where there are triggers, one of them may fill an empty cell: there the database judges. */
const validateDraftRow = (target: WriteTarget): Refusal | undefined => {
  if (get().catalog?.triggers.length) return undefined
  const missing = findMissingColumns(target.session.unsaved.draftRow, columnsOf(target.session))
  if (missing.length === 0) return undefined
  return refuse(target, `Required ${plural(missing.length, 'field')} missing: ${missing.join(', ')}`, missing)
}

/** Returns the column whose number isn't what was meant. */
export const findMisreadColumn = async (fullName: string): Promise<string | undefined> => {
  const session = findIdleTarget(fullName)?.session
  if (!session) return undefined
  for (const column of columnsOf(session)) {
    const cell = draftCellOf(session.unsaved.draftRow, column.name)
    if (cell?.mode === 'value' && !(await confirmNumber(cell.raw, column))) return column.name
  }
}

const buildInsertRequest = ({ ref, session }: WriteTarget): InsertRowRequest => ({
  ...ref,
  values: valuesOfDraft(session.unsaved.draftRow, columnsOf(session)),
})

const holdsSameDraft = ({ session, current }: WriteTarget) =>
  current()?.unsaved.draftRow === session.unsaved.draftRow

export const previewDraftRow = async (
  fullName: string,
): Promise<{ kind: 'previewed'; sqlPreview: string } | Refusal | undefined> => {
  const target = findIdleTarget(fullName)
  const refusal = target && validateDraftRow(target)
  if (!target || refusal) return refusal
  const reply = await replyOrFailure(
    workbench.schema.previewInsertRow(buildInsertRequest(target)),
    'Preview failed',
  )
  // What is confirmed must be what is inserted.
  if (!holdsSameDraft(target)) return undefined
  if (reply.ok) return { kind: 'previewed', sqlPreview: reply.sqlPreview }
  const message = reply.error || 'Could not generate INSERT preview'
  showToast(message, 'error')
  return refuse(target, message)
}

const describeInsert = (row: RowValues, columns: TableColumn[]) => {
  const naming =
    columns.find(({ isIdentity }) => isIdentity) ?? columns.find(({ isPrimaryKey }) => isPrimaryKey)
  const id = plainCellText((naming && cellReader(naming.name)(row)) ?? '')
  return id.trim() ? `Inserted row (#${id})` : 'Inserted new row'
}

/** The new row stands at the end of the page, which is its place only in an unsorted table of one page. */
const offerRefresh = ({ session, current }: WriteTarget) => {
  const { sortBy, page, limit, result } = session
  const total = result?.resultSets[0]?.totalRowCountEstimate ?? 0
  if (sortBy.length === 0 && pageRange({ page, limit, total, loaded: 0 }).pageCount === 1) return undefined
  return {
    label: sortBy.length > 0 ? 'Refresh to re-sort' : 'Refresh',
    onClick: () => {
      const now = current()
      if (now && !refusesOtherRows(now, 'refreshing'))
        void get().openTableGrid(now.table, undefined, now.page)
    },
  }
}

const NOTHING_ADDED =
  'The database added no row to this table: a trigger may have left it out or stored it elsewhere.'

export const insertDraftRow = async (
  fullName: string,
): Promise<{ kind: 'inserted'; row: RowValues } | Refusal | undefined> => {
  const target = findIdleTarget(fullName)
  const refusal = target && validateDraftRow(target)
  if (!target || refusal) return refusal
  const columns = columnsOf(target.session)

  target.change({ isInserting: true, draftFailure: undefined })
  const reply = await replyOrFailure(workbench.schema.insertRow(buildInsertRequest(target)))
  const isOwnDraft = holdsSameDraft(target)
  if (isOwnDraft) target.change({ isInserting: false })

  if (!reply.ok || reply.rowsAffected === 0) {
    const message = reply.ok ? NOTHING_ADDED : reply.error || 'Failed to insert row'
    if (!isOwnDraft || !target.isInFront()) showToast(message, 'error')
    if (!isOwnDraft) return undefined
    const named = ('failedColumn' in reply && reply.failedColumn) || ''
    const failed = columns.find(({ name }) => sameName(name, named))
    return refuse(target, message, failed && [failed.name])
  }

  if (isOwnDraft) setDraft(target, {})
  if (target.isSamePage()) get().appendTableGridRow(fullName, reply.insertedRow)
  showToast(describeInsert(reply.insertedRow, columns), 'success', offerRefresh(target))
  return { kind: 'inserted', row: reply.insertedRow }
}
