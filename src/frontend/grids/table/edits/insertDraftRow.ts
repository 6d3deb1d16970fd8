import { pageRange } from '@/frontend/grids/table/pageRange'
import { type TableColumn, tableColumns } from '@/frontend/grids/table/tableColumns'
import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { refusesOtherRows } from '@/frontend/state/workbench/tableGrid/gridSessions'
import type {
  DraftCellState,
  DraftRow,
  SentRow,
  TableGridSession,
  UnsavedRowChanges,
} from '@/frontend/state/workbench/tableGrid/tableGridSession'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { plural } from '@/shared/counts'
import type { RowValues } from '@/shared/data/cellValue'
import type { InsertRowRequest } from '@/shared/data/rowEdits'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'
import { sameName } from '@/shared/sql/sameName'
import { acceptTyped, findDoubt } from './acceptTyped'
import { draftCellOf, findMissingColumns, valuesOfDraft, withDraftCell } from './draftRow'
import { findWriteTarget, replyOrFailure, type WriteTarget } from './writeTarget'

const { getState: get } = useWorkbenchStore

const columnsOf = ({ result, table }: TableGridSession) =>
  tableColumns(result?.resultSets[0]?.columns ?? [], table)

const rowsOf = ({ result }: TableGridSession) => result?.resultSets[0]?.rows ?? []

/** The message is in the session. `column` is the first one to correct. */
interface Refusal {
  kind: 'refused'
  column: string | undefined
}

const isEmpty = (draftRow: DraftRow) => Object.keys(draftRow).length === 0

/** A refused row comes back as soon as the new row is empty. */
const changeRows = (
  target: WriteTarget,
  changed: Partial<Pick<UnsavedRowChanges, 'draftRow' | 'sentRows'>>,
): Refusal | undefined => {
  const session = target.current()
  if (!session) return undefined
  const unsaved = { ...session.unsaved, ...changed }
  const { draftRow, sentRows = [] } = unsaved
  const refused = isEmpty(draftRow) ? sentRows.find(({ failure }) => failure) : undefined
  get().setUnsavedRowChanges(session.table.fullName, {
    ...unsaved,
    ...(refused && { draftRow: refused.draftRow, sentRows: sentRows.filter((row) => row !== refused) }),
  })
  if (!refused) return undefined
  target.change({ draftFailure: refused.failure })
  return { kind: 'refused', column: refused.failure?.columns[0] }
}

/** Who types on within this time hasn't seen the refusal. */
const SEEING_MS = 700

let lastReturn = 0

/** Waits until the new row has stayed empty for a moment, or what is typed next would mix with the refused row. */
const bringRefusedBack = async (target: WriteTarget): Promise<Refusal | undefined> => {
  const own = ++lastReturn
  await new Promise((resolve) => setTimeout(resolve, SEEING_MS))
  return own === lastReturn ? changeRows(target, {}) : undefined
}

/** Nothing while the new row is empty because the one before is on its way to the database. */
const findDraftTarget = (fullName: string) => {
  const target = findWriteTarget(fullName)
  const { draftRow = {}, sentRows = [] } = target?.session.unsaved ?? {}
  return isEmpty(draftRow) && sentRows.length > 0 ? undefined : target
}

/** Without a state the cell is left to the database. */
export const setDraftCell = (fullName: string, column: string, cell: DraftCellState | undefined): void => {
  const target = findWriteTarget(fullName)
  if (!target) return
  const { unsaved, draftFailure } = target.session
  if (draftFailure)
    target.change({ draftFailure: { columns: draftFailure.columns.filter((other) => other !== column) } })
  changeRows(target, { draftRow: withDraftCell(unsaved.draftRow, column, cell) })
}

/** Returns whether the draft is gone. */
export const discardDraftRow = (fullName: string): boolean => {
  const target = findDraftTarget(fullName)
  if (!target) return false
  target.change({ draftFailure: undefined })
  changeRows(target, { draftRow: {} })
  return true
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

/** Refuses a text that isn't accepted, perhaps after a question. */
export const findMisreadCell = async (fullName: string): Promise<Refusal | undefined> => {
  const target = findDraftTarget(fullName)
  if (!target) return undefined
  for (const column of columnsOf(target.session)) {
    const cell = draftCellOf(target.session.unsaved.draftRow, column.name)
    const doubt =
      cell?.mode === 'value' &&
      findDoubt(cell.raw, column, rowsOf(target.session).map(cellReader(column.name)))
    if (doubt && !(await acceptTyped(doubt))) return refuse(target, doubt.message, [column.name])
  }
}

const buildInsertRequest = ({ ref, session }: WriteTarget): InsertRowRequest => ({
  ...ref,
  values: valuesOfDraft(session.unsaved.draftRow, columnsOf(session), rowsOf(session)),
})

const holdsSameDraft = ({ session, current }: WriteTarget) =>
  current()?.unsaved.draftRow === session.unsaved.draftRow

export const previewDraftRow = async (
  fullName: string,
): Promise<{ kind: 'previewed'; sqlPreview: string } | Refusal | undefined> => {
  const target = findDraftTarget(fullName)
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

interface Insertion {
  kind: 'inserted'
  row: RowValues
  /** Of a row that was refused before and is back now. */
  refusal: Refusal | undefined
}

/** The new row is free for the next one as soon as this one is sent. */
export const insertDraftRow = async (
  fullName: string,
  onSent?: () => void,
): Promise<Insertion | Refusal | undefined> => {
  const target = findDraftTarget(fullName)
  const refusal = target && validateDraftRow(target)
  if (!target || refusal) return refusal
  const columns = columnsOf(target.session)

  const { unsaved } = target.session
  const { draftRow, sentRows = [] } = unsaved
  const request = buildInsertRequest(target)
  const insert = () => replyOrFailure(workbench.schema.insertRow(request))
  // Rows are numbered in the order in which they were typed.
  const before = sentRows.at(-1)
  const done = before ? before.done.then(insert) : insert()
  const sent: SentRow = { draftRow, done }
  get().setUnsavedRowChanges(fullName, { ...unsaved, draftRow: {}, sentRows: [...sentRows, sent] })
  target.change({ draftFailure: undefined })
  onSent?.()

  const reply = await done
  const isInserted = reply.ok && reply.rowsAffected !== 0
  const message = reply.ok ? NOTHING_ADDED : reply.error || 'Failed to insert row'
  const named = ('failedColumn' in reply && reply.failedColumn) || ''
  const failed = columns.find(({ name }) => sameName(name, named))
  const failure = { message, columns: failed ? [failed.name] : [] }

  const now = target.current()?.unsaved
  const rows = now?.sentRows?.flatMap((row) => {
    if (row !== sent) return row
    return isInserted ? [] : { ...sent, failure }
  })
  if (now && rows) get().setUnsavedRowChanges(fullName, { ...now, sentRows: rows })
  if (isInserted) {
    if (target.isSamePage()) get().appendTableGridRow(fullName, reply.insertedRow)
    showToast(describeInsert(reply.insertedRow, columns), 'success', offerRefresh(target))
  }

  const refusedRow = rows?.find((row) => row.failure)
  const back = refusedRow && (await bringRefusedBack(target))
  if (isInserted) return { kind: 'inserted', row: reply.insertedRow, refusal: back }
  const isWaiting = !back && target.current()?.unsaved.sentRows?.some((row) => row.failure === failure)
  if (isWaiting) showToast(`A row was refused and comes back after this one: ${message}`, 'error')
  else if (!back || !target.isInFront()) showToast(message, 'error')
  return back
}
