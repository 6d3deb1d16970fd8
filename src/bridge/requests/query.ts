import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { QueryRequest, ResultRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { TableEditPreview, TableEditRequest, TableEditResult } from '@/shared/data/rowEdits'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { SqlSafetyAnalysis } from '@/shared/data/sqlSafetyAnalysis'

export const query = {
  /** Only for what the user runs: it works in the user's session, and may change anything. */
  execute: request<(request: QueryRequest) => QueryResult>(IPC_CHANNELS.QUERY_EXECUTE, 1),
  /** For what the program reads by itself, such as the rows of an insight. */
  read: request<(request: ResultRequest) => QueryResult>(IPC_CHANNELS.QUERY_READ, 1),
  cancel: request<(connectionId: string, queryId: string) => { cancelled: boolean }>(
    IPC_CHANNELS.QUERY_CANCEL,
    2,
  ),
  analyzeSafety: request<(sql: string, dialect: SqlDialect, connectionId: string) => SqlSafetyAnalysis>(
    IPC_CHANNELS.QUERY_ANALYZE_SAFETY,
    3,
  ),
  previewTableEdits: request<(request: TableEditRequest) => TableEditPreview>(
    IPC_CHANNELS.QUERY_PREVIEW_TABLE_EDITS,
    1,
  ),
  applyTableEdits: request<(request: TableEditRequest) => TableEditResult>(
    IPC_CHANNELS.QUERY_APPLY_TABLE_EDITS,
    1,
  ),
}
