import type { SqlDialect } from '@/shared/data/sqlDialect'
import { onlyReads } from './onlyReads'
import { writePlainStatements } from './plainStatements'
import { StoppedError } from './runningQueries'

const MAY_LAST = 'It may have taken effect before the stop, in whole or in part: check before you try again.'

/**
 * Statements of which these servers may leave a part: programs that commit inside, and what is done in several steps.
 * The clients of the other servers throw away the answer to a statement that ends while the stop is on its way.
 */
const LEAVES_PARTS: Partial<Record<SqlDialect, RegExp>> = {
  postgres: /(?:^|; )(?:CALL|DO|DROP DATABASE)\b|(?<!MATERIALIZED VIEW )\bCONCURRENTLY\b/,
  mysql: /(?:^|; )(?:CALL|EXECUTE|END)\b/,
}

/** Whether a stop has ended a statement that may have changed something. */
export const hasStoppedChange = (failure: unknown, sql: string, dialect: SqlDialect): boolean =>
  failure instanceof StoppedError && failure.hasHit && !onlyReads(sql, dialect)

/** The error of a stopped run stands alone only where the server has surely undone all. */
export const explainStop = (error: string, failure: unknown, sql: string, dialect: SqlDialect): string => {
  const isUnclear =
    hasStoppedChange(failure, sql, dialect) &&
    LEAVES_PARTS[dialect]?.test(writePlainStatements(sql, dialect)) !== false
  return isUnclear ? `${error}\n${MAY_LAST}` : error
}
