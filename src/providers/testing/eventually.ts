import { vi } from 'vitest'

/** Tries the check until it passes. On a busy machine that may take a while; only a fault takes all the time. */
export const eventually = <T>(check: () => T | Promise<T>): Promise<T> =>
  vi.waitFor(check, { timeout: 20_000 })
