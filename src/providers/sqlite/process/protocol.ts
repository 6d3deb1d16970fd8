import type { QueryResult, ResultSet } from '@/shared/data/queryResult'
import type { TaskName } from './tasks'

/** The rows are JSON already, in lists of some of them: most only pass through the program to its window. */
export interface WrittenResultSet extends Omit<ResultSet, 'rows'> {
  rowsJson: Uint8Array[]
}

export interface WrittenOutput extends Pick<QueryResult, 'messages' | 'error' | 'stoppedAt'> {
  resultSets: WrittenResultSet[]
}

/** What only this process knows of the database. */
export interface EngineState {
  isInTransaction: boolean
  /** Temporary tables or those of attached files. */
  hasOwnTables: boolean
  settings: string[]
}

/** The first message to the process. */
export interface OpenRequest {
  path: string
  readOnly: boolean
  /** Those of the session that this one replaces. */
  settings: string[]
}

export interface EngineTask {
  name: TaskName
  args: unknown[]
}

/** A task, one at a time; a reason to stop it, ignored by tasks that write; or the answer to "locked". */
export type EngineRequest = EngineTask | { stop: string } | 'unlocked'

export interface EngineFailure {
  error: string
  code: string
  state?: EngineState
}

/** First whether the database is open. Then each task's outcome, or that it waits for a locked file. */
export type EngineReply<Value = unknown> =
  'open' | EngineFailure | { value: Value; state: EngineState } | 'locked'
