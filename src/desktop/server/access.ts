import { randomBytes, timingSafeEqual } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import { APP_BRANDING } from '@/shared/app/branding'

const createSecret = () => randomBytes(32).toString('base64url')

const isSecret = (text: string | null, secret: string): boolean => {
  const [given, expected] = [Buffer.from(text ?? ''), Buffer.from(secret)]
  return given.length === expected.length && timingSafeEqual(given, expected)
}

/** Decides who may speak to the page's address: whoever knows the secrets of this launch. */
export class Access {
  readonly host: string
  readonly origin: string
  /** Its name holds the port, because browsers share cookies between the ports of a host. */
  readonly cookie: { name: string; value: string }
  /**
   * A browser sends its cookies to every port of a host, so another user's server on this machine can learn them. This
   * one lies in the page's storage, which belongs to one port: without it the cookie opens nothing but the empty page.
   */
  readonly pageKey = createSecret()

  constructor(port: number) {
    this.host = `127.0.0.1:${port}`
    this.origin = `http://${this.host}`
    this.cookie = {
      name: `${APP_BRANDING.storageNamespace}-${port}`,
      value: createSecret(),
    }
  }

  /** The requested address; null if the request has a foreign host name or comes from a foreign page. */
  addressOf({ url, headers }: IncomingMessage): URL | null {
    const isFromHere =
      headers.host === this.host && (headers.origin === undefined || headers.origin === this.origin)
    return isFromHere && url?.startsWith('/') ? new URL(`${this.origin}${url}`) : null
  }

  isPageKey(text: string | null): boolean {
    return isSecret(text, this.pageKey)
  }

  hasCookie({ headers }: IncomingMessage): boolean {
    const start = `${this.cookie.name}=`
    const cookies = headers.cookie?.split('; ') ?? []
    return cookies.some(
      (cookie) => cookie.startsWith(start) && isSecret(cookie.slice(start.length), this.cookie.value),
    )
  }
}
