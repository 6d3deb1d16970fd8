import { type LibraryMruMap, saveLibraryMruMap } from './recencyMap'

const MRU_FLUSH_DEBOUNCE_MS = 150

let pending: LibraryMruMap | null = null
let timer: ReturnType<typeof setTimeout> | undefined

const flushMruSnapshot = (): void => {
  clearTimeout(timer)
  if (pending) saveLibraryMruMap(pending)
  pending = null
}

/** Accesses come in bursts: one write holds them all, and a closing window waits for no timer. */
export const scheduleMruFlush = (map: LibraryMruMap): void => {
  pending = map
  if (typeof window !== 'undefined') window.addEventListener('pagehide', flushMruSnapshot)
  clearTimeout(timer)
  timer = setTimeout(flushMruSnapshot, MRU_FLUSH_DEBOUNCE_MS)
}
