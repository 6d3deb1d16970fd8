import { fileURLToPath } from 'node:url'
import type { Desktop } from '@/desktop/desktop'
import { startDesktop } from '@/desktop/startDesktop'
import { extractErrorMessage } from '@/shared/errorMessage'
import { buildAppMenu } from './app/appMenu'
import { registerCoreAppHandlers } from './app/coreAppHandlers'
import { validateExternalUrl } from './app/externalUrl'
import { BackgroundStore } from './appearance/backgroundStore'
import { serveBackground } from './appearance/serveBackground'
import {
  consumePendingOpenProjectFile,
  dispatchOrQueueOpenProjectFile,
  extractValidProjectPathFromArgv,
  flushPendingOpenProjectFile,
} from './projects/projectOpenQueue'
import { RequestTable } from './requests/requestTable'
import { getStorageDir } from './stores/storageDir'

const ROOT = fileURLToPath(new URL('../../', import.meta.url))
const isMac = process.platform === 'darwin'

const backgroundStore = new BackgroundStore()
const requests = new RequestTable()

const openProjectFrom = (argv: string[], workingDirectory: string) => {
  const path = extractValidProjectPathFromArgv(argv, workingDirectory)
  if (path) dispatchOrQueueOpenProjectFile(path, desktop?.window ?? null, desktop?.window?.isReady ?? false)
}

let desktop: Desktop | null = null

const start = async () => {
  openProjectFrom(process.argv, process.cwd())
  desktop = await startDesktop({
    browser: process.env.TESSAREL_BROWSER ?? '',
    dataFolder: getStorageDir(),
    pageFolder: `${ROOT}dist/page`,
    serveFile: (url) => serveBackground(backgroundStore, url),
    onRequest: (channel, args) => requests.answer(channel, args),
    events: {
      // The page asks for a queued project by itself when it mounts; this is for one that comes later.
      windowLoaded: (window) => setTimeout(() => flushPendingOpenProjectFile(window), 300),
      windowClosed: () => {
        if (!isMac) desktop?.quit()
      },
      secondLaunch: (argv, workingDirectory) => {
        if (desktop?.window) desktop.window.focus()
        else desktop?.openWindow()
        openProjectFrom(argv, workingDirectory)
      },
      openUrl: (url) => {
        Promise.resolve(url)
          .then(validateExternalUrl)
          .then((checked) => desktop?.openExternal(checked))
          .catch(() => {})
      },
      beforeQuit: () => {},
    },
  })
  if (!desktop) return

  registerCoreAppHandlers(requests, desktop, `${ROOT}assets`)
  requests.handle('project', { consumePendingOpenFile: consumePendingOpenProjectFile })
  desktop.setMenu(
    buildAppMenu(() => desktop?.window ?? null, {
      isMac,
      isDevelopment: process.env.TESSAREL_PAGE !== undefined,
    }),
  )
  await desktop.openWindow()
}

start().catch((error) => {
  console.error(extractErrorMessage(error))
  process.exit(1)
})
