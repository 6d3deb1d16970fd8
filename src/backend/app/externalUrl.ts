/** The normalised address, when it is one that may be handed to the system's browser or mail program. */
export const validateExternalUrl = (rawUrl: unknown): string => {
  const text = typeof rawUrl === 'string' ? rawUrl.trim() : ''
  if (text === '') throw new Error('URL is required.')
  if (/[\r\n]/.test(text)) throw new Error('URL contains invalid newline characters.')
  if (!URL.canParse(text)) throw new Error('URL is invalid.')
  const url = new URL(text)
  switch (url.protocol) {
    case 'mailto:':
      if (url.pathname === '') throw new Error('Invalid mailto URL.')
      return url.href
    case 'http:':
    case 'https:':
      if (url.hostname === '') throw new Error('URL must include a hostname.')
      return url.href
    default:
      throw new Error(`Unsupported URL protocol: ${url.protocol}`)
  }
}
