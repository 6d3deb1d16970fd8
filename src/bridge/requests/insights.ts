/*
 * Declares the requests for the insight records of a connection, for a read-only check of SQL, and
 * for exports as an image or an HTML briefcase. `list` goes by connection, while `rename`,
 * `duplicate` and `delete` need only the id of the record.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { ReadOnlyCheck } from '@/shared/data/readOnlyCheck'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { BriefcaseExportRequest, BriefcaseExportResult } from '@/shared/exports/briefcaseExport'
import type { InsightExportRequest, InsightExportResult } from '@/shared/exports/insightExport'
import type { InsightRecord, InsightRecordInput } from '@/shared/insights/insightRecord'
import type { Outcome } from '@/shared/outcome'

/**
 * `rename` and `duplicate` may answer null, so check before using the record; `delete` answers
 * with `ok` instead. `validateReadOnlySql` needs its count of 3, or the connection id would not be
 * sent with the SQL and its dialect.
 */
export const insights = {
  list: request<(connectionId: string) => InsightRecord[]>(IPC_CHANNELS.INSIGHTS_LIST, 1),
  save: request<(input: InsightRecordInput) => InsightRecord>(IPC_CHANNELS.INSIGHTS_SAVE, 1),
  rename: request<(id: string, name: string) => InsightRecord | null>(IPC_CHANNELS.INSIGHTS_RENAME, 2),
  duplicate: request<(id: string) => InsightRecord | null>(IPC_CHANNELS.INSIGHTS_DUPLICATE, 1),
  delete: request<(id: string) => { ok: boolean }>(IPC_CHANNELS.INSIGHTS_DELETE, 1),
  validateReadOnlySql: request<(sql: string, dialect: SqlDialect, connectionId: string) => ReadOnlyCheck>(
    IPC_CHANNELS.INSIGHTS_VALIDATE_READ_ONLY,
    3,
  ),
  exportImage: request<(request: InsightExportRequest) => InsightExportResult>(
    IPC_CHANNELS.INSIGHTS_EXPORT_IMAGE,
    1,
  ),
  exportHtmlBriefcase: request<(request: BriefcaseExportRequest) => BriefcaseExportResult>(
    IPC_CHANNELS.INSIGHTS_EXPORT_HTML_BRIEFCASE,
    1,
  ),
  openHtmlBriefcase: request<(filePath: string) => Outcome>(IPC_CHANNELS.INSIGHTS_OPEN_HTML_BRIEFCASE, 1),
}
