import type { QueryResult } from '@/shared/data/queryResult'
import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'
import type { FederationConnectionId } from '@/shared/federation/federationConnectionId'
import type { GridSql } from './gridSql'
import type { ResultsGridViewState } from './resultsGridViewState'

/** A SQL text with its last result. A workspace tab shows it, or none for the moment. */
export interface SqlTab {
  id: string
  title: string
  sql: string
  result: QueryResult | null
  activeResultSetIndex: number
  running: boolean
  error: string | null
  dirty: boolean
  /** The text before the unsaved changes: going back to it leaves nothing to save. */
  cleanSql?: string
  savedQueryId?: string
  /** The connection of that saved query: it is never saved over from another one. */
  savedQueryConnectionId?: string
  /** The visual query the text was generated from, and that text. */
  originWizardIr?: QueryGraphIr
  originWizardSql?: string
  /** The sandbox that the text runs in. Every other text runs on the active connection. */
  connectionId?: FederationConnectionId
  /** 0 means all rows; absent, the default limit. */
  maxRows?: number
  lastQueryId?: string
  /** Where that query was sent, and where it can be cancelled. */
  lastQueryConnectionId?: string
  lastExecutedSql?: string
  lastExecutedWasSelection?: boolean
  resultsMaximized?: boolean
  resultsGridState?: ResultsGridViewState
  gridSql?: GridSql
  /** The text as it stood when its connection was left. Unchanged, it is still that connection's. */
  leftBehind?: { connectionId: string; sql: string }
}

/** The error of a run that the user stopped. */
export const QUERY_CANCELLED = 'Query cancelled.'

/** Replaces the server's own words in the first line. Later lines tell what became of a transaction. */
export const describeCancelled = (error: string | null): string =>
  [QUERY_CANCELLED, ...(error ?? '').split('\n').slice(1)].join('\n')

export const INITIAL_SQL_TAB: SqlTab = {
  id: 'tab-1',
  title: 'Query_1',
  sql: '-- Connect to a database or open ZozorUD to run SQL\nSELECT 1 AS Ready;',
  result: null,
  activeResultSetIndex: 0,
  running: false,
  error: null,
  dirty: false,
}
