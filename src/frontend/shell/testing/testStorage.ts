import { vi } from 'vitest'

/** In a test under Node, the page's storage. */
export const stubLocalStorage = (stored: Record<string, string> = {}): Map<string, string> => {
  const storage = new Map(Object.entries(stored))
  const methods: Record<string, unknown> = {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
    removeItem: (key: string) => storage.delete(key),
  }
  // What is stored are its own properties.
  const localStorage = new Proxy(methods, {
    get: (_, key: string) => methods[key] ?? storage.get(key),
    ownKeys: () => [...storage.keys()],
    getOwnPropertyDescriptor: () => ({ enumerable: true, configurable: true }),
  })
  vi.stubGlobal('localStorage', localStorage)
  return storage
}
