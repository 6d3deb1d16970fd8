import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractRichSqlError } from './richSqlError'
import { isPlainQuery } from './rowCounting'
import { StoppedError } from './runningQueries'
import { describeLostTransaction } from './transactionText'

export const MAY_HAVE_RUN =
  'The connection was lost before the server confirmed the end: check whether the statement took effect.'

/** The error of a run whose session was lost with it. */
export const explainLostRun = (
  failure: unknown,
  sql: string,
  dialect: SqlDialect,
  hadTransaction: boolean,
): string => {
  const error = extractRichSqlError(failure)
  if (!hadTransaction) return isPlainQuery(sql, dialect) ? error : `${error}\n${MAY_HAVE_RUN}`
  const lost = describeLostTransaction(sql, dialect)
  return failure instanceof StoppedError ? `${error}\n${lost}` : lost
}
