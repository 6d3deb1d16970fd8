import { PAGE_KEY } from '@/bridge/protocol'

/** What opens the socket beside the cookie. A page that was let in by its address finds it there, and keeps it. */
export const readPageKey = (): string => {
  const given = new URLSearchParams(location.hash.slice(1)).get(PAGE_KEY)
  try {
    if (given === null) return localStorage.getItem(PAGE_KEY) ?? ''
    localStorage.setItem(PAGE_KEY, given)
    history.replaceState(null, '', '/')
  } catch {
    // Without a storage, it stays in the address.
  }
  return given ?? ''
}
