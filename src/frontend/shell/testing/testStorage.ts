import { vi } from 'vitest'

/** In a test under Node, the page's storage. */
export const stubLocalStorage = (stored: Record<string, string> = {}): Map<string, string> => {
  const storage = new Map(Object.entries(stored))
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
    removeItem: (key: string) => storage.delete(key),
  })
  return storage
}
