import { randomBytes, timingSafeEqual } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import { APP_BRANDING } from '@/shared/app/branding'

/** Decides who may speak to the page's address: whoever knows the secret of this launch. */
export class Access {
  readonly host: string
  readonly origin: string
  /** Its name holds the port, because browsers share cookies between the ports of a host. */
  readonly cookie: { name: string; value: string }

  constructor(port: number) {
    this.host = `127.0.0.1:${port}`
    this.origin = `http://${this.host}`
    this.cookie = {
      name: `${APP_BRANDING.storageNamespace}-${port}`,
      value: randomBytes(32).toString('base64url'),
    }
  }

  /** What is asked for; null when it comes by a foreign host name or from a foreign page. */
  addressOf({ url, headers }: IncomingMessage): URL | null {
    const isFromHere =
      headers.host === this.host && (headers.origin === undefined || headers.origin === this.origin)
    return isFromHere && url?.startsWith('/') ? new URL(`${this.origin}${url}`) : null
  }

  isSecret(text: string | null): boolean {
    const given = Buffer.from(text ?? '')
    const secret = Buffer.from(this.cookie.value)
    return given.length === secret.length && timingSafeEqual(given, secret)
  }

  hasCookie({ headers }: IncomingMessage): boolean {
    const start = `${this.cookie.name}=`
    const cookies = headers.cookie?.split('; ') ?? []
    return cookies.some((cookie) => cookie.startsWith(start) && this.isSecret(cookie.slice(start.length)))
  }
}
