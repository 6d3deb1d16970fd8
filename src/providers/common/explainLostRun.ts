import type { SqlDialect } from '@/shared/data/sqlDialect'
import { onlyReads } from './onlyReads'
import { extractRichSqlError } from './richSqlError'
import { StoppedError } from './runningQueries'
import { describeLostTransaction } from './transactionText'

export const MAY_HAVE_RUN =
  'The connection was lost before the server confirmed the end: check whether the statement took effect.'

export const describeLostSession = (own: string): string =>
  `Your session is gone, and with it what only that had: ${own}.`

interface LostSession {
  hadTransaction?: boolean
  /** What only this session had. */
  own?: string
}

/** The error of a run whose session was lost with it. */
export const explainLostRun = (
  failure: unknown,
  sql: string,
  dialect: SqlDialect,
  { hadTransaction, own }: LostSession,
): string => {
  const lines = [
    // Whoever had a transaction is told of the loss by that.
    ...(!hadTransaction || failure instanceof StoppedError ? [extractRichSqlError(failure)] : []),
    ...(hadTransaction ? [describeLostTransaction(sql, dialect)] : []),
    ...(hadTransaction || onlyReads(sql, dialect) ? [] : [MAY_HAVE_RUN]),
    ...(own ? [describeLostSession(own)] : []),
  ]
  return lines.join('\n')
}
