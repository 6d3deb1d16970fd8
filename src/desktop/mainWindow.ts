/*
 * Passes window actions on to the frame and events to the connected pages. Both sets are only read
 * here, so `send` reaches whichever pages are connected at that moment. Calls to the frame may
 * fail: focusing and minimizing ignore that, while a failed switch to full screen keeps the last
 * known state.
 */
import { readFile } from 'node:fs/promises'
import { extname } from 'node:path'
import { IPC_CHANNELS } from '@/bridge/channels'
import type { ShellEvents } from '@/bridge/shell'
import type { AppWindow } from './desktop'
import type { Frame } from './frame'
import type { PageClient } from './server/pageClient'

/** The main window: the frame around the page, and the pages that are connected. */
export class MainWindow implements AppWindow {
  isOpen = true
  isFullScreen = false

  constructor(
    readonly frame: Frame,
    private readonly clients: ReadonlySet<PageClient>,
    /** The clients whose page has finished loading. */
    private readonly loaded: ReadonlySet<PageClient>,
  ) {}

  get isReady(): boolean {
    return this.isOpen && this.loaded.size > 0
  }

  send(event: string, payload: unknown): void {
    for (const client of this.clients) client.send(event, payload)
  }

  focus(): void {
    this.frame.focus().catch(() => {})
  }

  minimize(): void {
    this.frame.minimize().catch(() => {})
  }

  async setFullScreen(fullScreen: boolean): Promise<boolean> {
    // After a failure the last known state is the result, so `reportFullScreen` finds no change
    // and sends nothing.
    const isFullScreen = await this.frame.setFullScreen(fullScreen).catch(() => this.isFullScreen)
    this.reportFullScreen(isFullScreen)
    return isFullScreen
  }

  /** The page sees every change, also those by the user's own keys. */
  reportFullScreen(isFullScreen: boolean): void {
    // Repeated reports of the same state stop here, so the pages hear of a change once.
    if (isFullScreen === this.isFullScreen) return
    this.isFullScreen = isFullScreen
    this.send(IPC_CHANNELS.APP_FULLSCREEN_CHANGED, isFullScreen)
  }

  setTitleBarColor(symbolColor: string): void {
    this.tell('shell:titleBarColor', symbolColor)
  }

  async setIcon(path: string): Promise<void> {
    // Whatever does not end in lower-case `.svg` is labelled as PNG.
    const type = extname(path) === '.svg' ? 'image/svg+xml' : 'image/png'
    this.tell('shell:icon', `data:${type};base64,${(await readFile(path)).toString('base64')}`)
  }

  private tell<E extends keyof ShellEvents>(event: E, payload: ShellEvents[E]): void {
    this.send(event, payload)
  }
}
