/*
 * Starts the program: the desktop comes first, then the back end loads while the window opens. The
 * two meet in `backEnd`, a promise that the desktop's callbacks await whenever they need a
 * service. The lifecycle gets callbacks as well, since neither desktop nor services exist when it
 * is created. A failure on the way is printed and ends the process with code 1.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import type { Desktop } from '@/desktop/desktop'
import { startDesktop } from '@/desktop/startDesktop'
import { extractErrorMessage } from '@/shared/errorMessage'
import { buildAppMenu } from './app/appMenu'
import { serveBackground } from './appearance/serveBackground'
import { createInterrupt } from './interrupt'
import { createLifecycle } from './lifecycle'
import { migrateLegacyUserData } from './migration/migrateLegacyUserData'
import { findStorageDir } from './stores/storageDir'

/** After Ctrl+C the user looks at the terminal, and may miss the question in the window. */
const HINT_AFTER_MS = 2500
const HINT = 'The window asks about unsaved work. Press Ctrl+C twice to end without it.'

/**
 * Two folders up from this module, so `/app/src/backend/main.ts` gives `/app/`. The slash at its
 * end is why `dist/page` is appended without one.
 */
const ROOT = fileURLToPath(new URL('../../', import.meta.url))

/** Loading blocks the event loop, so the browser's launch gets this head start. */
const LAUNCH_FIRST_MS = 20

/** Most of the back end loads while the browser starts, which takes longer. The page's requests wait for it. */
const loadBackEnd = async (desktop: Desktop) => {
  await sleep(LAUNCH_FIRST_MS)
  const [{ createServices }, { registerHandlers }, { removeLeftovers }, { removeUnfinishedImport }] =
    await Promise.all([
      import('./services'),
      import('./registerHandlers'),
      import('./exports/leftovers'),
      import('./projects/import/unfinishedImport'),
    ])
  const services = createServices(desktop)
  const requests = registerHandlers(desktop, services, ROOT)
  removeLeftovers()
  // Awaited before the services are handed out, so no request is answered while an unfinished
  // import is still being removed.
  await removeUnfinishedImport(services)
  return { services, requests }
}

let desktop: Desktop | null = null
/**
 * Assigned only once the desktop has started. A callback that awaited it earlier would get
 * undefined instead of the services.
 */
let backEnd: ReturnType<typeof loadBackEnd>

const start = async () => {
  migrateLegacyUserData()
  const { openProjectOf, events } = createLifecycle(
    process.platform,
    () => desktop,
    async () => {
      // If the program ends while the back end is still loading, this waits for the load first.
      // That wait counts towards the time limit for closing connections.
      const { services } = await backEnd
      await Promise.all([
        services.federationService.closeAllSessions(),
        services.providerRegistry.disconnectAll(),
      ])
    },
    async () => (await backEnd).services.worksheetThreads.finish(),
  )
  // `desktop` is still null here, so the project is passed on without a window and as not ready.
  openProjectOf(process.argv, process.cwd())
  desktop = await startDesktop({
    browser: process.env.TESSAREL_BROWSER ?? 'chromium',
    dataFolder: findStorageDir(),
    pageFolder: `${ROOT}dist/page`,
    devServer: process.env.TESSAREL_DEV_SERVER,
    serveFile: async (url) => serveBackground((await backEnd).services.backgroundStore, url),
    onRequest: async (channel, args) => (await backEnd).requests.answer(channel, args),
    events,
  })
  if (!desktop) return
  // Not awaited yet, so that loading and the window's opening overlap. It must stay ahead of
  // `openWindow`, because the page's requests await this promise.
  backEnd = loadBackEnd(desktop)
  const isMac = process.platform === 'darwin'
  const isDevelopment = process.env.TESSAREL_DEV_SERVER !== undefined
  desktop.setMenu(buildAppMenu(() => desktop?.window ?? null, { isMac, isDevelopment }))
  // A constant keeps the null check valid inside the closure below, which the variable `desktop`
  // would not. It is called without its object, so `quit` must not depend on `this`.
  const { quit } = desktop
  const quitFromTerminal = () => {
    quit()
    setTimeout(() => {
      if (desktop?.window) console.log(HINT)
    }, HINT_AFTER_MS)
  }
  // The second callback exits at once: `process.exit` waits for no pending promise, so
  // `beforeQuit` has no part in it.
  const interrupt = createInterrupt(quitFromTerminal, () => process.exit(1))
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, interrupt)
  await Promise.all([desktop.openWindow(), backEnd])
}

// One forgotten failure must not end the program, and unsaved work with it.
process.on('unhandledRejection', (error) => console.error('A failure went unnoticed.', error))

start().catch((error) => {
  console.error(extractErrorMessage(error))
  process.exit(1)
})
