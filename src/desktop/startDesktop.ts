import { join } from 'node:path'
import type { WireArguments } from '@/bridge/protocol'
import { APP_BRANDING } from '@/shared/app/branding'
import { openBrowserWindow } from './browser/appWindow'
import { createOffscreenPages } from './browser/offscreenPages'
import type { Desktop, DesktopEvents } from './desktop'
import { chooseWindowMode } from './display'
import { createTabFrame, type Frame } from './frame'
import { prepareDataFolder } from './instance/dataFolder'
import { takeInstanceLock } from './instance/singleInstance'
import { MainWindow } from './mainWindow'
import { publishMenu } from './menu'
import { PageTaskList } from './pageTasks'
import type { PageClient } from './server/pageClient'
import { type PageServerOptions, startPageServer } from './server/pageServer'
import { answerShellRequest } from './shellRequests'
import { createEncryption } from './system/encryption'
import { openExternal, openPath, showInFolder } from './system/openWithSystem'

export interface DesktopOptions
  extends Pick<PageServerOptions, 'dataFolder' | 'pageFolder' | 'devServer' | 'serveFile'> {
  /** The program that shows the window. */
  browser: string
  events: DesktopEvents
  onRequest(channel: string, args: WireArguments): Promise<unknown>
}

const SIZE = { width: 1400, height: 880 }
const MINIMUM_SIZE = { width: 1024, height: 680 }

/** Null when another instance runs with the same data folder; it has been told of this launch. */
export async function startDesktop(options: DesktopOptions): Promise<Desktop | null> {
  const { browser, dataFolder, events } = options
  await prepareDataFolder(dataFolder)
  const lock = await takeInstanceLock(dataFolder, events.secondLaunch)
  if (!lock.held) return null
  const { retire, release } = lock

  const mode = chooseWindowMode(process.env, process.platform)
  const clients = new Set<PageClient>()
  /** Those whose page has finished loading. */
  const loaded = new Set<PageClient>()
  const tasks = new PageTaskList(clients)
  let window: MainWindow | null = null
  let menu = publishMenu([])
  let opening: Promise<MainWindow> | null = null
  let isQuitting = false
  let isEnding = false
  /** Resolves when the last window has left its profile to the next one. */
  let closed = Promise.resolve()

  const shell = {
    tasks,
    get window() {
      return window
    },
    get menu() {
      return menu
    },
    pageLoaded(client: PageClient) {
      loaded.add(client)
      if (mode === 'headless') console.log('The window has loaded.')
      if (window) events.windowLoaded(window)
    },
    quit,
  }

  const server = await startPageServer({
    ...options,
    onConnect: (client) => clients.add(client),
    onDisconnect: (client) => {
      clients.delete(client)
      loaded.delete(client)
      tasks.drop(client)
    },
    onRequest: (channel, args, client) =>
      answerShellRequest(shell, client, channel, args) ?? options.onRequest(channel, args),
  })
  if (server.keptPortTaken) {
    console.log(
      'Another program uses the usual port, so this time the window starts without its preferences.',
    )
  }

  function onClosed() {
    closed = window?.frame.closed ?? closed
    if (window) window.isOpen = false
    window = null
    if (isQuitting) quit()
    else events.windowClosed()
  }

  async function openFrame(): Promise<Frame> {
    if (mode === 'none') {
      console.log(`${APP_BRANDING.productName} is ready at ${server.entryAddress}`)
      return createTabFrame(tasks, onClosed)
    }
    return openBrowserWindow({
      executable: browser,
      profileFolder: join(dataFolder, 'window'),
      address: server.address,
      cookie: server.cookie,
      headless: mode === 'headless',
      size: SIZE,
      minimumSize: MINIMUM_SIZE,
      onCookieSet: () => server.arm(),
      onOpenUrl: events.openUrl,
      onClosed,
    })
  }

  /** An open window closes first: its page may ask about unsaved work, and the user may stay. */
  function quit() {
    isQuitting = true
    if (window) window.close()
    else if (!isEnding) void end()
  }

  async function end() {
    isEnding = true
    retire()
    await events.beforeQuit().catch(() => {})
    await closed
    await server.close()
    release()
    events.ended()
  }

  return {
    get version() {
      return window?.frame.version ?? ''
    },
    get window() {
      return window
    },
    openWindow() {
      opening ??= closed
        .then(openFrame)
        .then((frame) => {
          window = new MainWindow(frame, clients, loaded)
          return window
        })
        .finally(() => {
          opening = null
        })
      return opening
    },
    setMenu(menus) {
      menu = publishMenu(menus)
    },
    pickFiles: (options) => tasks.give('pickFiles', options),
    pickSavePath: (options) => tasks.give('pickSavePath', options),
    writeClipboard: (content) => tasks.give('writeClipboard', content),
    openExternal,
    openPath,
    showInFolder,
    encryption: createEncryption(),
    pages: createOffscreenPages(browser),
    quit,
  }
}
