/*
 * Answers the page's SQL requests. Running, reading and cancelling go to the source that the
 * connection id routes to, while table edits go straight to the provider registry. Unlike
 * `execute`, `read` adds a time limit and a check of the file behind the connection.
 */
import { randomUUID } from 'node:crypto'
import type { Services } from '@/backend/services'
import type { RequestTable } from '@/bridge/requestTable'
import { isFederationConnectionId } from '@/shared/federation/federationConnectionId'
import { readResult } from './readResult'

export const registerQueryHandlers = (
  requests: RequestTable,
  { providerRegistry: registry, routeConnection }: Services,
): void =>
  requests.handle('query', {
    execute: (request) => routeConnection(request.connectionId).executeQuery(request),
    read: async (request) => {
      // The timer can cancel only by id, so one is made up if the request has none, and the query
      // runs under it.
      const { connectionId, queryId = randomUUID(), timeoutMs = 0 } = request
      const source = routeConnection(connectionId)
      // Not every source keeps the limit by itself.
      const stop = () => source.cancelQuery(connectionId, queryId)
      const timer = timeoutMs > 0 ? setTimeout(stop, timeoutMs) : undefined
      const result = await readResult(source, { ...request, queryId }).finally(() => clearTimeout(timer))
      // An open connection may still answer after its file is gone. Such rows must not pass as
      // new.
      if (!isFederationConnectionId(connectionId)) await registry.requireFile(connectionId)
      return result
    },
    cancel: async (connectionId, queryId) => ({
      cancelled: await routeConnection(connectionId).cancelQuery(connectionId, queryId),
    }),
    previewTableEdits: (request) => registry.previewTableEdits(request),
    applyTableEdits: (request) => registry.applyTableEdits(request),
  })
