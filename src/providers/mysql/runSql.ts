import type { FieldPacket, PoolConnection } from 'mysql2'
import type { QueryOutput } from '@/providers/common/answerQuery'
import { ResultPage } from '@/providers/common/resultPage'
import { extractRichSqlError } from '@/providers/common/richSqlError'
import { RowCounting } from '@/providers/common/rowCounting'
import { beginsTransaction, describeLostTransaction, ROLLED_BACK } from '@/providers/common/transactionText'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultColumn, ResultSet } from '@/shared/data/queryResult'
import { readErrorCode } from '@/shared/errorCode'
import { tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'
import type { HeldSession } from './activeConnection'
import { streamSql } from './streamSql'
import { nameType } from './typeNames'

/** Bits of a field's flags. */
const PRIMARY_KEY = 2
const AUTO_INCREMENT = 512

const describeColumn = (field: FieldPacket): ResultColumn => {
  const flags = Number(field.flags)
  return {
    name: field.name,
    dataType: nameType(field),
    nullable: true,
    ...(flags & PRIMARY_KEY ? { isPrimaryKey: true } : {}),
    ...(flags & AUTO_INCREMENT ? { isIdentity: true } : {}),
  }
}

/** The server takes a comment behind the last semicolon for a statement that changes nothing. */
const endsWithComment = (sql: string): boolean => {
  const end = sql.slice(sql.lastIndexOf(';') + 1).trim()
  return /^(?:--\s|#|\/\*(?!M?!))/.test(end) && tokenizeSql(sql, 'mysql').at(-1)?.text === ';'
}

const isAlive = (client: PoolConnection): Promise<boolean> =>
  client
    .promise()
    .ping()
    .then(
      () => true,
      () => false,
    )

/** The server's own words, and what has become of the user's transaction. */
const describeFailure = async (session: HeldSession, sql: string, error: unknown): Promise<QueryOutput> => {
  const failure = { resultSets: [], error: extractRichSqlError(error) }
  if (!session.isInTransaction && !beginsTransaction(sql, 'mysql')) return failure
  if (!(await isAlive(session.client))) return { ...failure, error: describeLostTransaction(sql, 'mysql') }
  // Other errors undo their own statement only.
  session.wasRolledBack = readErrorCode(error) === 'ER_LOCK_DEADLOCK'
  return session.wasRolledBack ? { ...failure, error: `${failure.error}\n${ROLLED_BACK}` } : failure
}

export const runSql = async (
  session: HeldSession,
  request: QueryRequest,
  stop: () => Promise<unknown>,
): Promise<QueryOutput> => {
  const { client } = session
  const { sql } = request
  if (session.isInTransaction && !(await isAlive(client))) {
    return { resultSets: [], error: describeLostTransaction('', 'mysql') }
  }
  const results: { finish(): ResultSet }[] = []
  const counting = new RowCounting(sql, 'mysql', stop)
  try {
    await streamSql(
      client,
      { sql },
      {
        onFields: (fields) => {
          const page = new ResultPage(fields.map(describeColumn), request)
          results.push(page)
          return (readValues) => {
            page.add(readValues)
            counting.watch(page)
          }
        },
        onChange: ({ affectedRows }) => {
          results.push({ finish: () => ({ columns: [], rows: [], rowCount: 0, affectedRows }) })
        },
      },
    )
    const resultSets = results.map((result) => result.finish())
    const isEmpty = resultSets.length > 1 && resultSets.at(-1)?.affectedRows === 0
    return { resultSets: isEmpty && endsWithComment(sql) ? resultSets.slice(0, -1) : resultSets }
  } catch (error) {
    const uncounted = await counting.end()
    return uncounted ? { resultSets: [uncounted] } : describeFailure(session, sql, error)
  } finally {
    await counting.end()
  }
}
