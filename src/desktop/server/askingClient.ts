import { AsyncLocalStorage } from 'node:async_hooks'
import type { PageClient } from './pageClient'

const asking = new AsyncLocalStorage<PageClient>()

/** The page whose request is being handled here, however deep in its handler; null outside of a request. */
export const askingClient = (): PageClient | null => asking.getStore() ?? null

export const runFor = <T>(client: PageClient, handle: () => T): T => asking.run(client, handle)
