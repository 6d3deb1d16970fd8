import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import type { QueryTarget } from '@/frontend/state/workbench/sql/queryTarget'
import { confirm } from '@/frontend/ui/overlay/confirm'
import type { SessionState } from '@/shared/connections/sessionState'
import { NOT_RUN } from '@/shared/data/queryResult'
import { tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'

/** Kept in the page's state, because a closing window can't wait for the back end. */
export const readSessions = async (set: SetWorkbench): Promise<SessionState[]> => {
  const sessions = await workbench.connections.listSessions().catch(() => [])
  set({ sessions })
  return sessions
}

/** The connections with one. */
export const readOpenTransactions = async (set: SetWorkbench): Promise<string[]> =>
  (await readSessions(set)).flatMap(({ connectionId, isInTransaction }) =>
    isInTransaction ? connectionId : [],
  )

/** One may outlive the page that began it. */
export const tellOpenTransactions = async (set: SetWorkbench, get: GetWorkbench): Promise<void> => {
  const open = await readOpenTransactions(set)
  if (open.length === 0) return
  showToast(
    `A transaction is still open on ${listNames(open, get)}.\nConnect there to commit it or roll it back.`,
  )
}

const nameOf = (connectionId: string, get: GetWorkbench): string | undefined =>
  get().connections.find(({ id }) => id === connectionId)?.name

const listNames = (connectionIds: string[], get: GetWorkbench): string =>
  connectionIds.map((id) => nameOf(id, get) ?? 'another connection').join(' and ')

/** One that was prepared needs no open transaction. */
const ENDS_TRANSACTION = /^(?:COMMIT|ROLLBACK|END|ABORT)\b(?! PREPARED)[^;]*;?$/
/** No such statement has more. */
const MOST_WORDS = 50

/** Why a COMMIT or ROLLBACK isn't sent: here it would succeed and end nothing. Undefined if it may go. */
export const findTransactionElsewhere = async (
  sql: string,
  { connectionId, connectionName, dialect }: QueryTarget,
  set: SetWorkbench,
  get: GetWorkbench,
): Promise<string | undefined> => {
  const words = tokenizeSql(sql, dialect, MOST_WORDS).map(({ upper }) => upper)
  if (words.length === MOST_WORDS || !ENDS_TRANSACTION.test(words.join(' '))) return undefined
  const open = await readOpenTransactions(set)
  if (open.length === 0 || open.includes(connectionId)) return undefined
  return `${NOT_RUN} no transaction is open on ${connectionName}, but one is on ${listNames(open, get)}. Switch there to end it.`
}

/** Returns whether the connection may close, and asks first when that would end a statement or a transaction. */
export const mayEndTransaction = async (
  connectionId: string,
  set: SetWorkbench,
  get: GetWorkbench,
): Promise<boolean> => {
  const hasTransaction = (await readOpenTransactions(set)).includes(connectionId)
  const name = nameOf(connectionId, get) ?? 'this connection'
  const runs = get().sqlTabs.some((tab) => tab.running && tab.lastQueryConnectionId === connectionId)
  if (!hasTransaction && !runs) return true
  if (!hasTransaction) {
    return confirm({
      title: 'Stop the running statement?',
      text: `A statement still runs on ${name}. It is stopped when the connection closes.`,
      confirm: 'Stop and Close',
      danger: true,
    })
  }
  return confirm({
    title: 'Roll back the open transaction?',
    text: `A transaction is open on ${name}. What it has changed isn’t committed yet, and is undone when the connection closes.`,
    confirm: 'Roll Back',
    danger: true,
  })
}
