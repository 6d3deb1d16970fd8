import { join } from 'node:path'
import type { WireArguments } from '@/bridge/protocol'
import { APP_BRANDING } from '@/shared/app/branding'
import { openBrowserWindow } from './browser/appWindow'
import { createOffscreenPages } from './browser/offscreenPages'
import type { Desktop, DesktopEvents } from './desktop'
import { hasDisplay } from './display'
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

export interface DesktopOptions extends Pick<PageServerOptions, 'dataFolder' | 'pageFolder' | 'serveFile'> {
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
  const releaseLock = lock.release

  const clients = new Set<PageClient>()
  const tasks = new PageTaskList(clients)
  let window: MainWindow | null = null
  let menu = publishMenu([])

  const shell = {
    tasks,
    get window() {
      return window
    },
    get menu() {
      return menu
    },
    pageLoaded(client: PageClient) {
      if (!window) return
      window.markLoaded(client)
      events.windowLoaded(window)
    },
    quit,
  }

  const server = await startPageServer({
    ...options,
    onConnect: (client) => clients.add(client),
    onDisconnect: (client) => {
      clients.delete(client)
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

  async function openFrame(): Promise<Frame> {
    if (!hasDisplay(process.env, process.platform)) {
      console.log(`${APP_BRANDING.productName} is ready at ${server.entryAddress}`)
      return createTabFrame(tasks)
    }
    return openBrowserWindow({
      executable: browser,
      profileFolder: join(dataFolder, 'window'),
      address: server.address,
      cookie: server.cookie,
      size: SIZE,
      minimumSize: MINIMUM_SIZE,
      onCookieSet: () => server.arm(),
      onOpenUrl: events.openUrl,
      onClosed: () => {
        if (window) window.isOpen = false
        window = null
        events.windowClosed()
      },
    })
  }

  async function quit() {
    await events.beforeQuit()
    await window?.frame.close()
    await server.close()
    releaseLock()
    process.exit()
  }

  return {
    version: '',
    get window() {
      return window
    },
    async openWindow() {
      window = new MainWindow(await openFrame(), clients)
      return window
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
