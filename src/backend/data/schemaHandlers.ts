/*
 * Answers the page's requests about tables and their structure. Only the catalog is routed by
 * connection id and so can come from a federation; the rest goes to the provider registry. Table
 * previews and row requests turn a rejection into an ordinary answer with the error in it, while
 * catalog and DDL requests let it reject.
 */
import type { Services } from '@/backend/services'
import type { RequestTable } from '@/bridge/requestTable'
import type { QueryResult } from '@/shared/data/queryResult'
import type { TablePreviewRequest } from '@/shared/data/tablePreviewRequest'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { Failure } from '@/shared/outcome'

export const registerSchemaHandlers = (
  requests: RequestTable,
  { providerRegistry: registry, routeConnection }: Services,
): void =>
  requests.handle('schema', {
    getCatalog: (connectionId, forceRefresh) =>
      routeConnection(connectionId).getCatalog(connectionId, Boolean(forceRefresh)),
    getTableDdl: (connectionId, schema, tableName) => registry.getTableDdl(connectionId, schema, tableName),

    previewTable: (request) =>
      registry.previewTable(request).catch((error) => describeFailedPreview(request, error)),

    // A failure also gets empty values for the fields of its request, so a caller can read
    // `columns` or `sqlPreview` before it looks at `ok`.
    previewInsertRow: (request) =>
      registry
        .previewInsertRow(request)
        .catch((error) => ({ ...describeFailure(error), sqlPreview: '', columns: [] })),
    insertRow: (request) =>
      registry
        .insertTableRow(request)
        .catch((error) => ({ ...describeFailure(error), rowsAffected: 0, sqlPreview: '' })),
    previewDeleteRow: (request) =>
      registry.previewDeleteRow(request).catch((error) => ({ ...describeFailure(error), sqlPreview: '' })),
    deleteRow: (request) =>
      registry
        .deleteTableRow(request)
        .catch((error) => ({ ...describeFailure(error), rowsAffected: 0, sqlPreview: '' })),

    previewDdl: (request) => registry.previewSchemaDdl(request),
    applyDdl: (request) => registry.applySchemaDdl(request),
  })

const describeFailure = (error: unknown): Failure => ({ ok: false, error: extractErrorMessage(error) })

/**
 * This answer has no `ok`, so `error` alone marks the failure. A query id from the request is
 * kept, which lets the caller match the answer to it. The dialect is fixed, whatever the
 * connection speaks.
 */
const describeFailedPreview = (
  { queryId, connectionId }: TablePreviewRequest,
  error: unknown,
): QueryResult => ({
  queryId: queryId ?? 'preview-error',
  connectionId,
  sql: '',
  dialect: 'tsql',
  resultSets: [],
  executionTimeMs: 0,
  executedAt: new Date().toISOString(),
  error: extractErrorMessage(error),
})
