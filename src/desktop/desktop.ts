import type { WorkbenchEvents } from '@/bridge/events'
import type { ClipboardContent, OpenDialogOptions, SaveDialogOptions } from '@/bridge/shell'
import type { Menu } from './menu'

/**
 * The operating system and the window, as the back end sees them. `startDesktop` is the real one,
 * `createTestDesktop` its twin for tests.
 */
export interface Desktop {
  /** The browser behind the window, such as "Chrome/156.0.8078.159"; empty before the first window. */
  readonly version: string
  /** The main window; null before the first one and after it has closed. */
  readonly window: AppWindow | null
  openWindow(): Promise<AppWindow>
  setMenu(menus: Menu[]): void

  /** The chosen path, or null when the user cancelled. */
  pickFile(options: OpenDialogOptions): Promise<string | null>
  pickSavePath(options: SaveDialogOptions): Promise<string | null>
  writeClipboard(content: ClipboardContent): Promise<void>

  /** Hands an address to the system's default program for its scheme. It must have been checked before. */
  openExternal(url: string): Promise<void>
  openPath(path: string): Promise<void>
  /** macOS only: opens the file in the application of that name. */
  openPathIn(application: string, path: string): Promise<void>
  showInFolder(path: string): Promise<void>

  readonly encryption: StringEncryption
  readonly pages: OffscreenPages

  quit(): void
}

export interface AppWindow {
  readonly isOpen: boolean
  /** True from the moment the page has finished loading until the window closes. */
  readonly isReady: boolean
  readonly isFullScreen: boolean
  send<E extends keyof WorkbenchEvents>(event: E, payload: WorkbenchEvents[E]): void
  /** Brings the window to the front, restoring it when minimised. */
  focus(): void
  minimize(): void
  /** Returns the state that the window is in afterwards. */
  setFullScreen(fullScreen: boolean): Promise<boolean>
  setTitleBarColor(symbolColor: string): void
  /** `path`: an SVG or PNG file. */
  setIcon(path: string): Promise<void>
}

/** One random key in the system's keychain encrypts every text. Asked anew on every call. */
export interface StringEncryption {
  isAvailable(): Promise<boolean>
  encrypt(text: string): Promise<Uint8Array>
  decrypt(bytes: Uint8Array): Promise<string>
}

/** Renders a self-contained HTML document in a page that is never shown. */
export interface OffscreenPages {
  toPdf(html: string, options: { landscape: boolean }): Promise<Uint8Array>
  /** Draws at double resolution. If the page is higher than asked, so is the picture. */
  toPng(html: string, options: { width: number; height: number; settleMs: number }): Promise<Uint8Array>
}

/** What the desktop tells the back end. */
export interface DesktopEvents {
  /** The page of this window has finished loading, the first time or after a reload. */
  windowLoaded(window: AppWindow): void
  windowClosed(): void
  /** Another start of the program with the same data directory; it has already ended. */
  secondLaunch(argv: string[], workingDirectory: string): void
  /** The page wanted to open this address in a new window; none has opened. */
  openUrl(url: string): void
  /** No window is left and the program will end, whether this fails or not. */
  beforeQuit(): Promise<void>
  /** Window, page and lock are gone: the process may end. */
  ended(): void
}
