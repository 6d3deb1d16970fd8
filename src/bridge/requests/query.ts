import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { TableEditPreview, TableEditRequest, TableEditResult } from '@/shared/data/rowEdits'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { SqlSafetyAnalysis } from '@/shared/data/sqlSafetyAnalysis'

export const query = {
  execute: request<(request: QueryRequest) => QueryResult>(IPC_CHANNELS.QUERY_EXECUTE, 1),
  cancel: request<(connectionId: string, queryId: string) => { cancelled: boolean }>(
    IPC_CHANNELS.QUERY_CANCEL,
    2,
  ),
  analyzeSafety: request<(sql: string, dialect: SqlDialect) => SqlSafetyAnalysis>(
    IPC_CHANNELS.QUERY_ANALYZE_SAFETY,
    2,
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
