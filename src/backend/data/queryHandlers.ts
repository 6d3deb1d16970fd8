import type { RequestTable } from '@/bridge/requestTable'
import type { ProviderRegistry } from '@/providers/registry/providerRegistry'

export const registerQueryHandlers = (requests: RequestTable, registry: ProviderRegistry): void =>
  requests.handle('query', {
    execute: (request) => registry.executeQuery(request),
    cancel: async (connectionId, queryId) => ({
      cancelled: await registry.cancelQuery(connectionId, queryId),
    }),
    previewTableEdits: (request) => registry.previewTableEdits(request),
    applyTableEdits: (request) => registry.applyTableEdits(request),
  })
