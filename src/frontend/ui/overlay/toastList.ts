export interface Toast {
  id: number
  tone: 'success' | 'error' | 'info'
  text: string
  /** More to read, such as the message of a server. */
  detail?: string
  action?: { label: string; run: () => void }
  /** In ms; when absent, as long as it takes to read. */
  duration?: number
}

const most = 4

/**
 * Adds a message at the end. It replaces an earlier one with the same text, unless that offers an action of its own:
 * two things of one name may have been removed. When there are too many, the oldest goes that isn't an error: errors
 * stay until they are closed.
 */
export const addToast = (toasts: readonly Toast[], added: Toast): readonly Toast[] => {
  const others = toasts.filter(
    ({ tone, text, action }) => tone !== added.tone || text !== added.text || (tone === 'info' && action),
  )
  const surplus = others.length >= most ? others.find(({ tone }) => tone !== 'error') : undefined
  return [...others.filter((toast) => toast !== surplus), added]
}

/** When there are too many errors, the older ones wait until newer ones are closed. */
export const shownToasts = (toasts: readonly Toast[]) => toasts.slice(-most)

/** How long it stays, in ms: long texts take longer to read. Undefined: until it is closed. */
export const toastDuration = ({ tone, text, detail = '', action, duration }: Toast) => {
  if (duration !== undefined || tone === 'error') return duration
  return 3600 + (text.length + detail.length > 60 ? 2400 : 0) + (action ? 2400 : 0)
}
