import { fileURLToPath } from 'node:url'
import type { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { startDesktop } from '@/desktop/startDesktop'
import { extractErrorMessage } from '@/shared/errorMessage'
import { buildAppMenu } from './app/appMenu'
import { serveBackground } from './appearance/serveBackground'
import { createInterrupt } from './interrupt'
import { createLifecycle } from './lifecycle'
import { migrateLegacyUserData } from './migration/migrateLegacyUserData'
import { registerHandlers } from './registerHandlers'
import { createServices, type Services } from './services'
import { findStorageDir } from './stores/storageDir'

/** Who pressed Ctrl+C looks at the terminal, not at the question in the window. */
const HINT_AFTER_MS = 2500
const HINT = 'The window asks about unsaved work. Press Ctrl+C twice to end without it.'

const ROOT = fileURLToPath(new URL('../../', import.meta.url))

let desktop: Desktop | null = null
let services: Services
let requests: RequestTable

const start = async () => {
  migrateLegacyUserData()
  const { openProjectOf, events } = createLifecycle(
    process.platform,
    () => desktop,
    async () => {
      await Promise.all([
        services.federationService.closeAllSessions(),
        services.providerRegistry.disconnectAll(),
      ])
    },
  )
  openProjectOf(process.argv, process.cwd())
  desktop = await startDesktop({
    browser: process.env.TESSAREL_BROWSER ?? 'chromium',
    dataFolder: findStorageDir(),
    pageFolder: `${ROOT}dist/page`,
    devServer: process.env.TESSAREL_DEV_SERVER,
    serveFile: (url) => serveBackground(services.backgroundStore, url),
    onRequest: (channel, args) => requests.answer(channel, args),
    events,
  })
  if (!desktop) return
  services = createServices(desktop)
  requests = registerHandlers(desktop, services, ROOT)
  const isMac = process.platform === 'darwin'
  const isDevelopment = process.env.TESSAREL_DEV_SERVER !== undefined
  desktop.setMenu(buildAppMenu(() => desktop?.window ?? null, { isMac, isDevelopment }))
  const { quit } = desktop
  const quitFromTerminal = () => {
    quit()
    setTimeout(() => console.log(HINT), HINT_AFTER_MS)
  }
  const interrupt = createInterrupt(quitFromTerminal, () => process.exit(1))
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, interrupt)
  await desktop.openWindow()
}

start().catch((error) => {
  console.error(extractErrorMessage(error))
  process.exit(1)
})
