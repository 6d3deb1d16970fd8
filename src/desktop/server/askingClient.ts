import { AsyncLocalStorage } from 'node:async_hooks'
import type { PageClient } from './pageClient'

interface AskingRequest {
  client: PageClient
  /** Unique for its client. */
  requestId: number
}

const asking = new AsyncLocalStorage<AskingRequest>()

/** The request that is being handled here, however deep in its handler; null outside of one. */
export const askingRequest = (): AskingRequest | null => asking.getStore() ?? null

/** The page that made that request. */
export const askingClient = (): PageClient | null => askingRequest()?.client ?? null

export const runFor = <T>(request: AskingRequest, handle: () => T): T => asking.run(request, handle)
