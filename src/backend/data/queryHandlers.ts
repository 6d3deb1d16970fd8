import type { Services } from '@/backend/services'
import type { RequestTable } from '@/bridge/requestTable'

export const registerQueryHandlers = (
  requests: RequestTable,
  { providerRegistry: registry, routeConnection }: Services,
): void =>
  requests.handle('query', {
    execute: (request) => routeConnection(request.connectionId).executeQuery(request),
    read: (request) => routeConnection(request.connectionId).readQuery(request),
    cancel: async (connectionId, queryId) => ({
      cancelled: await routeConnection(connectionId).cancelQuery(connectionId, queryId),
    }),
    previewTableEdits: (request) => registry.previewTableEdits(request),
    applyTableEdits: (request) => registry.applyTableEdits(request),
  })
