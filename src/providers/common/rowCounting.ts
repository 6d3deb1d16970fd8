import { isReadOnlySelectSql } from '@/providers/safety/isReadOnlySelectSql'
import type { ResultSet } from '@/shared/data/queryResult'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isTopLevelWord, isWord, tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'
import { COUNTING_MS, type ResultPage } from './resultPage'

/** Words that may stand before a parenthesis and write nothing. Any other function might write something. */
const HARMLESS = new Set(
  `ALL AND ANY AS BETWEEN BY CASE DISTINCT ELSE EXCEPT EXISTS FROM HAVING IN INTERSECT IS JOIN LIKE MATERIALIZED NOT
  ON OR OVER SELECT SOME THEN UNION USING VALUES WHEN WHERE
  ABS AVG CARDINALITY CAST COALESCE CONCAT COUNT DATE DM_EXEC_SQL_TEXT EXTRACT IFNULL LEFT LENGTH LOWER MAX MIN
  NOW NULLIF PG_BLOCKING_PIDS REPLACE RIGHT ROUND SLEEP SUBSTRING SUM TRIM UPPER YEAR`.split(/\s+/),
)

/** Whether the text is one query that can be stopped at any time, since it changes and locks nothing. */
export const isPlainQuery = (sql: string, dialect: SqlDialect): boolean => {
  const tokens = tokenizeSql(sql, dialect)
  const isHarmless = (index: number): boolean => {
    const token = tokens[index]
    if (token?.text === ';') return index === tokens.length - 1
    // Such a query locks its rows.
    if (isWord(token, 'UPDATE', 'SHARE')) return false
    if (tokens[index + 1]?.text !== '(') return true
    return token?.kind === 'punct' || (token?.kind === 'word' && HARMLESS.has(token.upper))
  }
  // SQL Server needs no semicolon between two of them.
  const queries = tokens.filter(
    (token, index) =>
      isTopLevelWord(token, 'SELECT') && !isWord(tokens[index - 1], 'UNION', 'ALL', 'EXCEPT', 'INTERSECT'),
  )
  return (
    isWord(tokens[0], 'SELECT', 'WITH') &&
    queries.length === 1 &&
    tokens.every((_, index) => isHarmless(index)) &&
    isReadOnlySelectSql(sql, dialect).ok
  )
}

/**
 * Stops a query on a server once its page is complete and counting takes too long. The server may be silent
 * between two rows, so a timer decides.
 */
export class RowCounting {
  private page?: ResultPage
  private timer?: NodeJS.Timeout
  private stopping?: Promise<unknown>

  constructor(
    private readonly sql: string,
    private readonly dialect: SqlDialect,
    private readonly stop: () => Promise<unknown>,
  ) {}

  /** To be called for every row. */
  watch(page: ResultPage): void {
    if (!page.isCut || page.isTooLong || this.page) return
    this.page = page
    this.timer = setTimeout(() => {
      if (isPlainQuery(this.sql, this.dialect)) this.stopping = this.stop()
    }, COUNTING_MS)
  }

  /** Reads the query's results. If this stopped it, the page is its result: that's no error. */
  async follow(read: () => Promise<ResultSet[]>): Promise<ResultSet[]> {
    try {
      return await read()
    } catch (error) {
      if (!this.stopping || !this.page) throw error
      return [this.page.finishUncounted()]
    } finally {
      clearTimeout(this.timer)
      // If the stop arrived late, it would hit the session's next statement.
      await this.stopping
    }
  }
}
