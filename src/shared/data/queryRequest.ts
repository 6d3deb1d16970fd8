import type { QueryResult } from './queryResult'

export interface QueryRequest {
  connectionId: string
  sql: string
  /** The provider makes one when absent or blank. */
  queryId?: string
  /** The row limit when `pageSize` is absent; 0 means every row. */
  maxRows?: number
  /** Counts from 1. */
  page?: number
  /** Wins over `maxRows`; 0 means every row. With neither, a page holds 500 rows. */
  pageSize?: number
  /** 0 means no limit; absent, the source has its own. */
  timeoutMs?: number
}

/** For what the program reads by itself. */
export interface ReadRequest extends QueryRequest {
  /** The result that the user sees and wants all rows of, also those that only the user's session can read. */
  rerunOf?: Pick<QueryResult, 'ownSession'>
  /** How many rows there are by the source's own estimate. */
  expectedRows?: number
}

export interface ResultRequest extends QueryRequest {
  /** Which result of a script is wanted, and comes alone. */
  resultSetIndex?: number
}
