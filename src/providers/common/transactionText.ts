import type { SqlDialect } from '@/shared/data/sqlDialect'
import { writePlainStatements } from './plainStatements'

export const ROLLED_BACK = 'The open transaction was rolled back.'

const BEGINNINGS: Partial<Record<SqlDialect, RegExp>> = {
  postgres: /(?:^|; )(?:BEGIN|START)\b/,
  mysql: /(?:^|; )(?:BEGIN|START TRANSACTION|XA START|XA BEGIN|SET\b[^;]*AUTOCOMMIT)\b/,
  tsql: /\b(?:BEGIN (?:DISTRIBUTED )?TRAN(?:SACTION)?|IMPLICIT_TRANSACTIONS ON)\b/,
}

export const beginsTransaction = (sql: string, dialect: SqlDialect): boolean =>
  /BEGIN|START|AUTOCOMMIT|IMPLICIT/i.test(sql) &&
  BEGINNINGS[dialect]?.test(writePlainStatements(sql, dialect)) === true

const COMMITS: Partial<Record<SqlDialect, RegExp>> = {
  sqlite: /(?:^|; )(?:COMMIT|END|RELEASE)\b/,
  postgres: /(?:^|; )(?:COMMIT|END)\b/,
  // Any change of the schema commits there.
  mysql: /(?:^|; )(?:COMMIT|XA COMMIT|CREATE|ALTER|DROP|RENAME|TRUNCATE)\b/,
  tsql: /\bCOMMIT\b/,
}

export const startsWithCommit = (sql: string, dialect: SqlDialect): boolean =>
  COMMITS[dialect]?.exec(writePlainStatements(sql, dialect))?.index === 0

/** `sentSql` is what had gone to the server: a COMMIT in it may have arrived before the end. */
export const describeLostTransaction = (sentSql: string, dialect: SqlDialect): string =>
  COMMITS[dialect]?.test(writePlainStatements(sentSql, dialect))
    ? 'The connection was lost. Changes that were not committed yet were rolled back: check which ones arrived.'
    : 'The connection was lost, and the changes of the open transaction were rolled back.'
