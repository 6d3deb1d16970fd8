/*
 * Sends one SQL text to a session and gathers what comes back into a page of rows, a count or an
 * error. The text is first cut to what the server accepts. While rows arrive, a callback fills the
 * page and the counter watches it, and a shared flag tells the session when to stop. Failures,
 * including a text refused before sending, are returned in the output instead of thrown.
 */
import type { QueryOutput } from '@/providers/common/answerQuery'
import { explainLostRun } from '@/providers/common/explainLostRun'
import { explainStop } from '@/providers/common/explainStop'
import { ResultPage } from '@/providers/common/resultPage'
import { extractRichSqlError, readPosition } from '@/providers/common/richSqlError'
import { RowCounting } from '@/providers/common/rowCounting'
import type { Run } from '@/providers/common/runningQueries'
import { withoutRowLocks } from '@/providers/common/withoutRowLocks'
import type { QueryRequest } from '@/shared/data/queryRequest'
import { type SqlToken, tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'
import type { ServerColumn, ServerSession } from './client/serverSession'

/** A label may stand before a block. */
const PROGRAM =
  /^(<|(BEGIN|DECLARE|CREATE (OR REPLACE )?((NON)?EDITIONABLE )?(PROCEDURE|FUNCTION|PACKAGE|TRIGGER|TYPE))\b)/

const isProgram = (tokens: SqlToken[]): boolean => {
  // The longest beginning has five words, as in CREATE OR REPLACE NONEDITIONABLE PACKAGE.
  const words = tokens.slice(0, 5).map(({ upper }) => upper)
  return PROGRAM.test(words.join(' '))
}

/** Tools that run scripts end a program with such a line. The server would compile it. */
const isSlashLine = (sql: string, { text, start }: SqlToken): boolean => {
  if (text !== '/') return false
  const lineEnd = sql.indexOf('\n', start)
  return sql.slice(sql.lastIndexOf('\n', start) + 1, lineEnd < 0 ? undefined : lineEnd).trim() === '/'
}

const MORE_BEHIND_SLASH =
  'A line with only "/" ends a program. Run what follows it by itself. Nothing was sent.'

/** The server refuses a semicolon behind a statement, and a program without its last one. */
const prepareStatement = (sql: string): string => {
  const tokens = tokenizeSql(sql, 'oracle')
  const keepsEnd = isProgram(tokens)
  const end = tokens.length - 1
  // In a program the first slash line ends it. Elsewhere a slash may be a division, so it counts
  // just as the last token: "8\n/\n4" stays whole.
  const slash = tokens.findIndex((token, index) => (keepsEnd || index === end) && isSlashLine(sql, token))
  if (slash >= 0 && slash < end) throw new Error(MORE_BEHIND_SLASH)
  // Without a slash line the index is -1, the token is undefined, and slice keeps the whole text.
  const text = sql.slice(0, tokens[slash]?.start).trimEnd()
  const last = tokens[slash < 0 ? end : slash - 1]
  // The semicolon is cut out by its position, so a comment behind it survives: "dual; -- half"
  // becomes "dual -- half".
  return last?.text === ';' && !keepsEnd ? text.slice(0, last.start) + text.slice(last.end) : text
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
        // The counter looks at the page after each row and may set hasEnough, which the session
        // asks for through the function it is given below.
        counting.watch(page)
      }
    }
    const text = prepareStatement(isReader ? withoutRowLocks(request.sql, 'oracle') : request.sql)
    const messages: string[] = []
    const resultSets = await counting.follow(async () => {
      const { affectedRows, warning, isBroken } = await run.send(
        () => session.interrupt(),
        () => session.run(text, onColumns, () => hasEnough, isReader),
      )
      if (isBroken) throw new Error(`${warning}\n${CANT_RUN}`)
      if (warning) messages.push(warning)
      const [page] = pages
      // A reading that was stopped early knows no total.
      if (page) return [hasEnough ? page.finishUncounted() : page.finish()]
      const nothing = new ResultPage([], request).finish()
      return [affectedRows === undefined ? nothing : { ...nothing, affectedRows }]
    })
    return messages.length > 0 ? { resultSets, messages } : { resultSets }
  } catch (error) {
    const { sql } = request
    const explain = () => {
      // This comes first, since after a lost session it is unclear whether the statement was
      // carried out.
      if (session.isLost) return explainLostRun(error, sql, 'oracle', { own: session.place })
      const text = extractRichSqlError(error, request)
      return isReader ? text : explainStop(text, error, sql, 'oracle')
    }
    return { resultSets: [], error: explain(), stoppedAt: readPosition(error, sql) }
  }
}
