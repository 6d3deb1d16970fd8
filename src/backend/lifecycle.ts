import type { Desktop, DesktopEvents } from '@/desktop/desktop'
import { extractErrorMessage } from '@/shared/errorMessage'
import { validateExternalUrl } from './app/externalUrl'
import {
  dispatchOrQueueOpenProjectFile,
  extractValidProjectPathFromArgv,
  flushPendingOpenProjectFile,
} from './projects/projectOpenQueue'

/** A page asks for a queued project when it has loaded. This delivers one that arrives in between. */
const FLUSH_DELAY_MS = 300

/** A server that is out of reach doesn't hold up the end of the program. */
const CLOSING_MAY_TAKE_MS = 2000

/** How the program reacts to its window, its user or a second launch. */
export const createLifecycle = (
  platform: NodeJS.Platform,
  getDesktop: () => Desktop | null,
  closeConnections: () => Promise<void>,
  finishWriting: () => Promise<void>,
) => {
  const openProjectOf = (argv: string[], workingDirectory: string): void => {
    const path = extractValidProjectPathFromArgv(argv, workingDirectory)
    const window = getDesktop()?.window ?? null
    if (path) dispatchOrQueueOpenProjectFile(path, window, window?.isReady ?? false)
  }

  const events: DesktopEvents = {
    windowLoaded: (window) => {
      setTimeout(() => flushPendingOpenProjectFile(window), FLUSH_DELAY_MS)
    },
    windowClosed: () => {
      if (platform !== 'darwin') getDesktop()?.quit()
    },
    secondLaunch: (argv, workingDirectory) => {
      const desktop = getDesktop()
      if (desktop?.window) desktop.window.focus()
      else desktop?.openWindow().catch((error) => console.error(extractErrorMessage(error)))
      openProjectOf(argv, workingDirectory)
    },
    openUrl: async (url) => {
      try {
        await getDesktop()?.openExternal(validateExternalUrl(url))
      } catch {
        // The page may ask for no other addresses.
      }
    },
    beforeQuit: async () => {
      const enough = new Promise<void>((resolve) => setTimeout(resolve, CLOSING_MAY_TAKE_MS))
      await Promise.all([Promise.race([closeConnections(), enough]), finishWriting()])
    },
    ended: () => process.exit(),
  }
  return { openProjectOf, events }
}
