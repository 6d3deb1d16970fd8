import { PAGE_KEY } from '@/bridge/protocol'

/** The key that opens the socket, besides the cookie. It comes with the page's address and is then stored. */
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
