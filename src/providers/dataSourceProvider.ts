import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import type { SessionState } from '@/shared/connections/sessionState'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { DataSourceType } from '@/shared/data/dataSourceType'
import type { ProviderCapabilities } from '@/shared/data/providerCapabilities'
import type { QueryRequest, ReadRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type {
  DeleteRowPreview,
  DeleteRowRequest,
  DeleteRowResult,
  InsertRowPreview,
  InsertRowRequest,
  InsertRowResult,
  TableEditPreview,
  TableEditRequest,
  TableEditResult,
} from '@/shared/data/rowEdits'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { TableRef } from '@/shared/data/tableRef'
import type { Outcome } from '@/shared/outcome'
import type { FileState } from './common/openedFile'

/** One open connection; a provider adds what it needs to serve it. */
export interface OpenConnection {
  profile: ConnectionProfile
  /** Absent where all changes end with the connection, even committed ones: a disconnect needs no warning then. */
  userSession?: Pick<SessionState, 'isInTransaction' | 'place'>
  /** All that runs or waits. */
  queries: { readonly waiting: string[] }
}

/** One kind of data source. A connection must be open for everything but `testConnection`. */
export interface DataSourceProvider {
  readonly type: DataSourceType
  readonly capabilities: ProviderCapabilities
  /** The server's own DDL of a table is truer than one built from the catalog. */
  readonly tellsTableDdl?: boolean
  readonly connections: ReadonlyMap<string, OpenConnection>

  /** Never rejects, and leaves `connections` as it was. */
  testConnection(input: ConnectionProfileInput): Promise<ConnectionTestResult>
  /**
   * Replaces an open connection of the same id. After a failure nothing is open. The signal ends the wait for a server
   * that may never answer.
   */
  connect(profile: ConnectionProfile, secrets: ConnectionSecrets, signal?: AbortSignal): Promise<void>
  /** Ends what runs on the connection; does nothing for one that isn't open. */
  disconnect(connectionId: string): Promise<void>
  /**
   * "changed" if only a new connection shows the file's present rows. Never told while that would undo the user's work or
   * end what runs. Absent where there is no file.
   */
  checkFile?(connectionId: string): Promise<FileState>
  /** Throws when the connection isn't open. */
  getActive(connectionId: string): OpenConnection
  getCatalog(connectionId: string): Promise<SchemaCatalog>
  getTableDdl(connectionId: string, schema: string, tableName: string): Promise<string>
  /**
   * The text with quotes and backslashes as the dialect's rules know them, for those who judge it before it runs. Absent
   * where no setting of a server changes how it reads them.
   */
  writeInUsualMode?(connectionId: string, sql: string): Promise<string>
  /**
   * For what the user runs, and nothing else. All of it shares one session for as long as the connection lives, with
   * its transaction, its temporary tables and its settings. A failing statement is told in the result; only what fails
   * before it runs rejects.
   */
  executeQuery(request: QueryRequest): Promise<QueryResult>
  /**
   * For the program's own reads. They can neither break nor change anything, whatever the text says, and
   * don't wait for what the user runs. Returns the same as `executeQuery`.
   */
  readQuery(request: ReadRequest): Promise<QueryResult>
  /** Stops whatever has the id, and returns whether it did: a statement may be done before the stop arrives. */
  cancelQuery(connectionId: string, queryId: string): Promise<boolean>
  /** Absent where rows can't be changed. */
  readonly rowEditor?: RowEditor
}

export interface RowEditor {
  previewTableEdits(request: TableEditRequest): Promise<TableEditPreview>
  applyTableEdits(request: TableEditRequest): Promise<TableEditResult>
  previewInsertRow(request: InsertRowRequest): Promise<InsertRowPreview>
  insertTableRow(request: InsertRowRequest): Promise<InsertRowResult>
  previewDeleteRow(request: DeleteRowRequest): Promise<DeleteRowPreview>
  deleteTableRow(request: DeleteRowRequest): Promise<DeleteRowResult>
  /**
   * Refuses while the user has an open transaction, like the edits: the change would join or commit it. `cancelQuery`
   * stops it under its id.
   */
  alterTable(table: TableRef, sql: string, queryId?: string): Promise<Outcome>
}
