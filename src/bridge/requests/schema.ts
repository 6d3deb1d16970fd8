/*
 * Declares the requests that read a connection's catalog, table DDL and table rows, and those that
 * insert a row, delete a row or apply DDL. Each of these changes has a preview that takes the same
 * request type, so one request object can be previewed and then carried out unaltered.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { QueryResult } from '@/shared/data/queryResult'
import type {
  DeleteRowPreview,
  DeleteRowRequest,
  DeleteRowResult,
  InsertRowPreview,
  InsertRowRequest,
  InsertRowResult,
} from '@/shared/data/rowEdits'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SchemaDdlRequest, SchemaDdlResult } from '@/shared/data/schemaDdl'
import type { TablePreviewRequest } from '@/shared/data/tablePreviewRequest'

/**
 * The count of 2 lets `forceRefresh` through; a call with just the connection id sends one
 * argument. `previewDdl` and `applyDdl` also share their result type, so the type alone does not
 * tell a preview from an applied change.
 */
export const schema = {
  getCatalog: request<(connectionId: string, forceRefresh?: boolean) => SchemaCatalog>(
    IPC_CHANNELS.SCHEMA_GET_CATALOG,
    2,
  ),
  getTableDdl: request<(connectionId: string, schema: string, tableName: string) => string>(
    IPC_CHANNELS.SCHEMA_GET_TABLE_DDL,
    3,
  ),
  previewTable: request<(request: TablePreviewRequest) => QueryResult>(IPC_CHANNELS.SCHEMA_PREVIEW_TABLE, 1),
  previewInsertRow: request<(request: InsertRowRequest) => InsertRowPreview>(
    IPC_CHANNELS.SCHEMA_PREVIEW_INSERT_ROW,
    1,
  ),
  insertRow: request<(request: InsertRowRequest) => InsertRowResult>(IPC_CHANNELS.SCHEMA_INSERT_ROW, 1),
  previewDeleteRow: request<(request: DeleteRowRequest) => DeleteRowPreview>(
    IPC_CHANNELS.SCHEMA_PREVIEW_DELETE_ROW,
    1,
  ),
  deleteRow: request<(request: DeleteRowRequest) => DeleteRowResult>(IPC_CHANNELS.SCHEMA_DELETE_ROW, 1),
  previewDdl: request<(request: SchemaDdlRequest) => SchemaDdlResult>(IPC_CHANNELS.SCHEMA_PREVIEW_DDL, 1),
  applyDdl: request<(request: SchemaDdlRequest) => SchemaDdlResult>(IPC_CHANNELS.SCHEMA_APPLY_DDL, 1),
}
