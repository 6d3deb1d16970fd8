import { statSync } from 'node:fs'
import { readIfWritten } from '@/backend/worksheets/readWritten'
import type { Asking, RemoteWorksheetStore } from '@/backend/worksheets/worksheetThreads'
import type { ItemStores } from '@/backend/worksheets/worksheetWorker'
import { findBuffers } from '@/shared/writtenJson'

/** So much is read, changed and written within a few milliseconds. */
const SMALL_BYTES = 1024 * 1024

/** The methods of a store, but for those that would bring a large list here as records. */
export type ItemStoreAccess<Store> = {
  [Name in Exclude<keyof Store, 'list' | 'listAll'>]: Asking<Store[Name]>
}

export const callStore = (store: object, method: string, args: unknown[]): unknown =>
  Reflect.apply(Reflect.get(store, method), store, args)

/**
 * How the program uses a list of saved work. With a small one that is done at once. A large one takes up to seconds, so
 * a thread does it, also whatever is asked for meanwhile: changes never mix, and keep their order.
 */
export const openItemStore = <Name extends keyof ItemStores>(
  name: Name,
  store: ItemStores[Name],
  threads: RemoteWorksheetStore,
): ItemStoreAccess<ItemStores[Name]> => {
  let waiting = 0
  const isSmall = (args: unknown[]) => {
    const file = statSync(store.getFilePath(), { throwIfNoEntry: false })
    const given = findBuffers(args).reduce((sum, { byteLength }) => sum + byteLength, 0)
    return (file?.size ?? 0) + given <= SMALL_BYTES
  }
  const use = async (method: string, args: unknown[]): Promise<unknown> => {
    if (waiting === 0 && isSmall(args)) return callStore(store, method, args.map(readIfWritten))
    waiting++
    try {
      return await threads.callItemStore(name, method, ...args)
    } finally {
      waiting--
    }
  }
  return new Proxy({} as ItemStoreAccess<ItemStores[Name]>, {
    get:
      (_, method: string) =>
      (...args: unknown[]) =>
        use(method, args),
  })
}
