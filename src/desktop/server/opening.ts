import type { ServerResponse } from 'node:http'
import { APP_BRANDING } from '@/shared/app/branding'
import { sendLine, sendToPage } from './respond'

const PATIENCE_MS = 30_000

/**
 * A new window asks for this first and waits until its cookie is set. Each window has its own `arm`, which
 * may come before the window's request does.
 */
export class Opening {
  private readonly held = new Set<ServerResponse>()
  private isArmed = false

  hold(response: ServerResponse): void {
    if (this.isArmed) {
      this.isArmed = false
      sendToPage(response)
      return
    }
    this.held.add(response)
    const timer = setTimeout(() => {
      if (this.held.delete(response)) sendLine(response, 503, TOO_LATE)
    }, PATIENCE_MS)
    response.once('close', () => {
      clearTimeout(timer)
      this.held.delete(response)
    })
  }

  arm(): void {
    this.isArmed = this.held.size === 0
    for (const response of this.held) sendToPage(response)
    this.held.clear()
  }
}

const TOO_LATE = `This window took too long to open. Close it and start ${APP_BRANDING.productName} again.`
