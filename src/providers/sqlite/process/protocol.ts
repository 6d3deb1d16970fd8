import type { QueryResult, ResultSet } from '@/shared/data/queryResult'
import type { TaskName } from './tasks'

/** The rows are JSON already, in parts: most of them only pass through the program to its window. */
export interface WrittenResultSet extends Omit<ResultSet, 'rows'> {
  rowsJson: Uint8Array[]
}

export interface WrittenOutput extends Pick<QueryResult, 'messages' | 'error'> {
  resultSets: WrittenResultSet[]
}

/** What only this process knows of the database. */
export interface EngineState {
  isInTransaction: boolean
  /** Temporary tables or those of attached files. */
  hasOwnTables: boolean
}

/** Comes first. */
export interface OpenRequest {
  path: string
  readOnly: boolean
}

export interface EngineTask {
  name: TaskName
  args: unknown[]
}

/** One task at a time; why the running one should end, which one that writes doesn't; and the answer to "locked". */
export type EngineRequest = EngineTask | { stop: string } | 'unlocked'

export interface EngineFailure {
  error: string
  code: string
  state?: EngineState
}

/** First whether the database is open. Then what came of each task, or that it waits until others let go of the file. */
export type EngineReply<Value = unknown> =
  'open' | EngineFailure | { value: Value; state: EngineState } | 'locked'
