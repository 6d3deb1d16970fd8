/*
 * Starts the desktop side and ties its parts together. The data folder and the instance lock come
 * first, and a launch that doesn't get the lock ends there. Then the window's life, the shell's
 * answers and the page server are set up around shared sets of clients, and the returned object
 * opens the window, replaces the menu and hands tasks to the page. Several closures use `server`
 * before its declaration, so they must not run until the server has started.
 */
import { join } from 'node:path'
import type { WireArguments } from '@/bridge/protocol'
import { APP_BRANDING } from '@/shared/app/branding'
import { openBrowserWindow } from './browser/appWindow'
import { createOffscreenPages } from './browser/offscreenPages'
import type { Desktop, DesktopEvents } from './desktop'
import { createTabFrame, type Frame } from './frame'
import { prepareDataFolder } from './instance/dataFolder'
import { takeInstanceLock } from './instance/singleInstance'
import { MainWindow } from './mainWindow'
import { publishMenu } from './menu'
import { PageTaskList } from './pageTasks'
import { askingClient } from './server/askingClient'
import type { PageClient } from './server/pageClient'
import { type PageServerOptions, startPageServer } from './server/pageServer'
import { createShellAnswers } from './shellRequests'
import { createEncryption } from './system/encryption'
import { openExternal, openPath, openPathIn, showInFolder } from './system/openWithSystem'
import { WindowLife } from './windowLife'

const MODES = ['shown', 'headless', 'none'] as const

/** "headless" opens the same window without showing it; "none" lets in any browser on the same machine. */
type WindowMode = (typeof MODES)[number]

/**
 * A valid `TESSAREL_WINDOW` wins; any other value is ignored. On Linux without `DISPLAY` and
 * `WAYLAND_DISPLAY` the result is "none", while macOS and Windows count as having a display.
 */
const chooseWindowMode = (env: NodeJS.ProcessEnv, platform: NodeJS.Platform): WindowMode => {
  const chosen = MODES.find((mode) => mode === env.TESSAREL_WINDOW)
  if (chosen) return chosen
  const hasDisplay = platform === 'darwin' || platform === 'win32' || env.DISPLAY || env.WAYLAND_DISPLAY
  return hasDisplay ? 'shown' : 'none'
}

interface DesktopOptions
  extends Pick<PageServerOptions, 'dataFolder' | 'pageFolder' | 'devServer' | 'serveFile'> {
  /** The program that shows the window. */
  browser: string
  events: DesktopEvents
  onRequest(channel: string, args: WireArguments): Promise<unknown>
}

const SIZE = { width: 1400, height: 880 }
const MINIMUM_SIZE = { width: 1024, height: 680 }

/** Null when another instance runs with the same data folder; it has been told of this launch. */
export const startDesktop = async (options: DesktopOptions): Promise<Desktop | null> => {
  const { browser, dataFolder, events } = options
  await prepareDataFolder(dataFolder)
  /** Where there is no window to bring to the front, a second launch prints this. */
  let invitation = ''
  // Runs in the first instance for each later launch. The text is read at that moment, so it stays
  // empty until a frame has been opened in mode "none".
  const lock = await takeInstanceLock(dataFolder, (argv, workingDirectory) => {
    events.secondLaunch(argv, workingDirectory)
    return invitation
  })
  if (!lock.held) {
    if (lock.answer) console.log(lock.answer)
    return null
  }
  const { deferLaunches, retire, release } = lock

  const mode = chooseWindowMode(process.env, process.platform)
  // Kept here because the task list and the window need it before the server exists; `onConnect`
  // and `onDisconnect` below keep it up to date.
  const clients = new Set<PageClient>()
  /** The clients whose page has finished loading. */
  const loaded = new Set<PageClient>()
  const tasks = new PageTaskList(clients)
  let menu = publishMenu([])

  const openFrame = async (onClosed: () => void): Promise<Frame> => {
    if (mode === 'none') {
      invitation = `${APP_BRANDING.productName} is ready at ${server.entryAddress}`
      console.log(invitation)
      return createTabFrame(tasks, onClosed)
    }
    return openBrowserWindow({
      executable: browser,
      profileFolder: join(dataFolder, 'window'),
      address: server.address,
      cookie: server.cookie,
      pageKey: server.pageKey,
      headless: mode === 'headless',
      size: SIZE,
      minimumSize: MINIMUM_SIZE,
      onCookieSet: () => server.arm(),
      onOpenUrl: events.openUrl,
      onClosed,
    })
  }

  // The order matters: the lock is released only after the window and the server have closed, so
  // that no new instance starts on the data folder while this one still uses it. A failing
  // `beforeQuit` is ignored, as it must not keep the program from ending.
  const end = async (closed: Promise<void>) => {
    retire()
    await events.beforeQuit().catch(() => {})
    await closed
    await server.close()
    release()
    events.ended()
  }

  const life = new WindowLife({
    openFrame,
    createWindow: (frame) => new MainWindow(frame, clients, loaded),
    windowClosed: events.windowClosed,
    mayEnd: deferLaunches,
    end,
  })
  const quit = () => life.quit()

  // `window` and `menu` are getters because both change after this call; plain values would stay
  // at the first window, null, and the first, empty menu.
  const answerShell = createShellAnswers({
    tasks,
    quit,
    get window() {
      return life.window
    },
    get menu() {
      return menu
    },
    pageLoaded() {
      const client = askingClient()
      if (client) loaded.add(client)
      if (mode === 'headless') console.log('The window has loaded.')
      if (life.window) events.windowLoaded(life.window)
    },
  })

  // The spread comes first, so the `onRequest` below replaces the one in `options`, which then
  // gets only what the shell doesn't answer.
  const server = await startPageServer({
    ...options,
    onConnect: (client) => clients.add(client),
    // Forgets the client everywhere, including the tasks that `tasks` holds for it.
    onDisconnect: (client) => {
      clients.delete(client)
      loaded.delete(client)
      tasks.drop(client)
    },
    // `??` looks at the promise, not at its result: a shell handler that resolves to undefined
    // still counts as an answer, and only an unknown channel goes on.
    onRequest: (channel, args) => answerShell(channel, args) ?? options.onRequest(channel, args),
  })

  return {
    get version() {
      return life.window?.frame.version ?? ''
    },
    get window() {
      return life.window
    },
    openWindow: () => life.open(),
    setMenu(menus) {
      // Replaces the whole published menu, so the view and the commands that the shell answers use
      // change together.
      menu = publishMenu(menus)
    },
    // The page does these three, so each goes out as a task and its result comes back through
    // `shell:answer`.
    pickFile: (options) => tasks.give('pickFile', options),
    pickSavePath: (options) => tasks.give('pickSavePath', options),
    writeClipboard: (content) => tasks.give('writeClipboard', content),
    openExternal,
    openPath,
    openPathIn,
    showInFolder,
    encryption: createEncryption(),
    pages: createOffscreenPages(browser),
    quit,
  }
}
