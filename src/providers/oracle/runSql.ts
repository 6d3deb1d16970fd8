import type { QueryOutput } from '@/providers/common/answerQuery'
import { explainLostRun } from '@/providers/common/explainLostRun'
import { ResultPage } from '@/providers/common/resultPage'
import { extractRichSqlError, readPosition } from '@/providers/common/richSqlError'
import { RowCounting } from '@/providers/common/rowCounting'
import type { Run } from '@/providers/common/runningQueries'
import { withoutRowLocks } from '@/providers/common/withoutRowLocks'
import type { QueryRequest } from '@/shared/data/queryRequest'
import { tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'
import type { ServerColumn, ServerSession } from './client/serverSession'

const PROGRAM =
  /^(BEGIN|DECLARE|CREATE (OR REPLACE )?((NON)?EDITIONABLE )?(PROCEDURE|FUNCTION|PACKAGE|TRIGGER|TYPE))\b/

const isProgram = (sql: string): boolean => {
  const words = tokenizeSql(sql, 'oracle').slice(0, 5)
  return PROGRAM.test(words.map(({ upper }) => upper).join(' '))
}

/** Tools that run scripts end a program with it. The server would compile it. */
const CLOSING_SLASH = /\n[^\S\n]*\/$/

/** The server refuses a semicolon behind a statement, and a program without its last one. */
const prepareStatement = (sql: string): string => {
  const text = sql.trim().replace(CLOSING_SLASH, '').trimEnd()
  const last = tokenizeSql(text, 'oracle').at(-1)
  return last?.text === ';' && !isProgram(text) ? text.slice(0, last.start) + text.slice(last.end) : text
}

const CANT_RUN = 'The server keeps the program, but it can’t run. USER_ERRORS lists what is wrong.'

export const runSql = async (
  session: ServerSession,
  request: QueryRequest,
  run: Run,
  isReader = false,
): Promise<QueryOutput> => {
  const pages: ResultPage[] = []
  let hasEnough = false
  const counting = new RowCounting(request.sql, 'oracle', async () => {
    hasEnough = true
  })
  try {
    const onColumns = (columns: ServerColumn[]) => {
      const described = columns.map(({ dataType = 'VARCHAR2', ...column }) => ({ ...column, dataType }))
      const page = new ResultPage(described, request)
      pages.push(page)
      return (values: unknown[]) => {
        page.add(() => values)
        counting.watch(page)
      }
    }
    const text = prepareStatement(isReader ? withoutRowLocks(request.sql, 'oracle') : request.sql)
    const { affectedRows, warning } = await run.send(
      () => session.interrupt(),
      () => session.run(text, onColumns, () => hasEnough, isReader),
    )
    const resultSet = (await counting.end()) ??
      pages[0]?.finish() ?? {
        ...new ResultPage([], request).finish(),
        ...(affectedRows === undefined ? {} : { affectedRows }),
      }
    return warning ? { resultSets: [], error: `${warning}\n${CANT_RUN}` } : { resultSets: [resultSet] }
  } catch (error) {
    const text = session.isLost
      ? explainLostRun(error, request.sql, 'oracle', session)
      : extractRichSqlError(error, request)
    return { resultSets: [], error: text, stoppedAt: readPosition(error, request.sql) }
  } finally {
    await counting.end()
  }
}
