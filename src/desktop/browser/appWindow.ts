import { browserFlags } from './browserFlags'
import { prepareProfile } from './browserProfile'
import { type DevtoolsPipe, type RunningBrowser, startBrowser } from './devtoolsPipe'
import type { WindowBounds } from './devtoolsProtocol'
import { keepMinimumSize, storePageKey } from './pageScripts'
import { keepSinglePage } from './singlePage'
import { refuseOldBrowser } from './startFailure'

interface BrowserWindowOptions {
  executable: string
  profileFolder: string
  /** The page's address with a slash at its end. The window starts at `${address}opening`. */
  address: string
  cookie: { name: string; value: string }
  /** For the page's storage. */
  pageKey: string
  /** For the first start; later the window opens where it was last time. */
  size: Size
  minimumSize: Size
  headless: boolean
  /** The browser holds the cookie: `opening` may now lead to the page. */
  onCookieSet(): void
  /** The page wanted this address in a new window or in its own place. Nothing has opened. */
  onOpenUrl(url: string): void
  onClosed(): void
}

export interface Size {
  width: number
  height: number
}

export interface BrowserWindow {
  /** Such as "Chrome/156.0.8078.159". */
  readonly version: string
  /** Brings the window to the front, restoring it when minimised. */
  focus(): Promise<void>
  minimize(): Promise<void>
  /** Returns the state that the window is in afterwards. */
  setFullScreen(fullScreen: boolean): Promise<boolean>
  isFullScreen(): Promise<boolean>
  /** The path of the file in the page's file input of this id, or "". */
  getFilePath(carrierId: string): Promise<string>
  openDevTools(): Promise<void>
  /**
   * Like the user's own closing: a page with unsaved work may ask, and stay. Resolves when it asks, or else when the
   * window is gone.
   */
  close(): Promise<void>
  /** Resolves after `onClosed`, when the browser has ended and its profile is free for another window. */
  readonly closed: Promise<void>
}

export const openBrowserWindow = async (options: BrowserWindowOptions): Promise<BrowserWindow> => {
  const { executable, profileFolder, address, size, headless } = options
  const startAddress = `${address}opening`
  const remembersPlace = await prepareProfile(profileFolder, startAddress)
  const browser = await startBrowser(executable, [
    `--app=${startAddress}`,
    ...browserFlags(profileFolder, headless),
    ...(remembersPlace ? [] : [`--window-size=${size.width},${size.height}`]),
  ])
  try {
    refuseOldBrowser(browser.product)
    const targetId = await findPage(browser)
    const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: true })
    await preparePage(browser, targetId, sessionId, options)
    const gone = watchClosing(browser, targetId).then(options.onClosed)
    options.onCookieSet()
    return windowOperations(browser, targetId, sessionId, gone)
  } catch (error) {
    await browser.end()
    throw error
  }
}

const findPage = (browser: DevtoolsPipe): Promise<string> => {
  return new Promise((resolve, reject) => {
    browser.onEvent((event) => {
      if (event.method === 'Target.targetCreated') resolve(event.params.targetInfo.targetId)
    })
    browser.ended.then(() => reject(new Error('The browser ended before its window was open.')))
    browser.send('Target.setDiscoverTargets', { discover: true, filter: [{ type: 'page' }] }).catch(reject)
  })
}

const preparePage = async (
  browser: DevtoolsPipe,
  targetId: string,
  sessionId: string,
  { address, cookie, pageKey, minimumSize, onOpenUrl }: BrowserWindowOptions,
): Promise<void> => {
  const { origin } = new URL(address)
  const source = keepMinimumSize(minimumSize.width, minimumSize.height) + storePageKey(origin, pageKey)
  // A browser that is still starting is slow to turn to each command, but takes many at once, in their order.
  await Promise.all([
    browser.send('Storage.setCookies', {
      cookies: [{ ...cookie, url: address, httpOnly: true, sameSite: 'Strict' }],
    }),
    keepSinglePage(browser, { targetId, sessionId, address, onOpenUrl }),
    browser.send('Page.addScriptToEvaluateOnNewDocument', { source }, sessionId),
    ...['clipboard-read', 'clipboard-write'].map((name) =>
      browser.send('Browser.setPermission', { permission: { name }, setting: 'granted', origin }),
    ),
  ])
}

/** Resolves with the window's end, which comes before the browser's. */
const watchClosing = (browser: DevtoolsPipe, targetId: string): Promise<void> =>
  new Promise((resolve) => {
    browser.ended.then(resolve)
    browser.onEvent((event) => {
      if (event.method !== 'Target.targetDestroyed' || event.params.targetId !== targetId) return
      // On macOS, or with developer tools open, the browser would go on.
      browser.end()
      resolve()
    })
  })

/** Returns a wait for the page's next question. While one is being asked, the wait ends at once. */
const watchQuestions = (browser: DevtoolsPipe): (() => Promise<void>) => {
  let tell = () => {}
  const next = () =>
    new Promise<void>((resolve) => {
      tell = resolve
    })
  let asked = next()
  browser.onEvent(({ method }) => {
    if (method === 'Page.javascriptDialogOpening') tell()
    if (method === 'Page.javascriptDialogClosed') asked = next()
  })
  return () => asked
}

const windowOperations = (
  browser: RunningBrowser,
  targetId: string,
  sessionId: string,
  gone: Promise<void>,
): BrowserWindow => {
  const getWindow = () => browser.send('Browser.getWindowForTarget', { targetId })
  const untilAsked = watchQuestions(browser)

  const setState = async (windowState: WindowBounds['windowState']) => {
    const { windowId } = await getWindow()
    await browser.send('Browser.setWindowBounds', { windowId, bounds: { windowState } })
  }

  const operations: BrowserWindow = {
    version: browser.product,

    async focus() {
      const { bounds } = await getWindow()
      if (bounds.windowState === 'minimized') await setState('normal')
      await browser.send('Page.bringToFront', {}, sessionId)
    },

    async minimize() {
      // The browser refuses to minimise a window straight from full screen.
      await operations.setFullScreen(false)
      await setState('minimized')
    },

    async setFullScreen(fullScreen) {
      if (fullScreen === (await operations.isFullScreen())) return fullScreen
      if (fullScreen) await operations.focus()
      await setState(fullScreen ? 'fullscreen' : 'normal')
      return operations.isFullScreen()
    },

    async isFullScreen() {
      const { bounds } = await getWindow()
      return bounds.windowState === 'fullscreen'
    },

    async getFilePath(carrierId) {
      const expression = `document.getElementById(${JSON.stringify(carrierId)})?.files?.[0]`
      const { result } = await browser.send('Runtime.evaluate', { expression }, sessionId)
      if (!result.objectId) return ''
      const { path } = await browser.send('DOM.getFileInfo', { objectId: result.objectId }, sessionId)
      return path
    },

    async openDevTools() {
      await browser.send('Target.openDevTools', { targetId })
    },

    async close() {
      const asked = untilAsked()
      await browser.send('Page.close', {}, sessionId)
      await Promise.race([asked, gone])
    },

    closed: gone.then(() => browser.ended),
  }
  return operations
}
