import type { Frame } from './frame'
import type { MainWindow } from './mainWindow'

interface WindowLifeOptions {
  openFrame(onClosed: () => void): Promise<Frame>
  createWindow(frame: Frame): MainWindow
  /** The user closed the window, and the program goes on. */
  windowClosed(): void
  /** Until `settled` resolves, it's not clear whether the program ends. */
  mayEnd(settled: Promise<void>): void
  /** The last window has gone, and the program shall too. `closed` resolves when the browser has ended. */
  end(closed: Promise<void>): Promise<void>
}

/** One main window at a time, and the end of the program after it. */
export class WindowLife {
  window: MainWindow | null = null
  private opening: Promise<MainWindow> | null = null
  private ending: Promise<void> | null = null
  private isQuitting = false
  /** Resolves when the last window's browser has ended, so that the next one can use its profile. */
  private closed: Promise<void> = Promise.resolve()

  constructor(private readonly options: WindowLifeOptions) {}

  open(): Promise<MainWindow> {
    this.opening ??= this.openWindow().finally(() => {
      this.opening = null
    })
    return this.opening
  }

  /** An open window closes first: its page may ask about unsaved work, and the user may stay. */
  quit(): void {
    this.isQuitting = true
    if (this.window) this.options.mayEnd(this.window.frame.close().catch(() => {}))
    else this.ending ??= this.options.end(this.closed)
  }

  private async openWindow(): Promise<MainWindow> {
    await this.closed
    const frame = await this.options.openFrame(() => this.onClosed())
    this.window = this.options.createWindow(frame)
    return this.window
  }

  private onClosed(): void {
    if (this.window) {
      this.window.isOpen = false
      this.closed = this.window.frame.closed
      this.window = null
    }
    if (this.isQuitting) this.quit()
    else this.options.windowClosed()
  }
}
