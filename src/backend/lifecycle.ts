import type { Desktop, DesktopEvents } from '@/desktop/desktop'
import { extractErrorMessage } from '@/shared/errorMessage'
import { validateExternalUrl } from './app/externalUrl'
import {
  dispatchOrQueueOpenProjectFile,
  extractValidProjectPathFromArgv,
  flushPendingOpenProjectFile,
} from './projects/projectOpenQueue'

/** A page that has just loaded asks for a queued project by itself; this catches one that comes meanwhile. */
const FLUSH_DELAY_MS = 300

/** A server that is out of reach doesn't hold up the end of the program. */
const CLOSING_MAY_TAKE_MS = 2000

/** What the program does when its window, its user or another launch makes a move. */
export const createLifecycle = (
  platform: NodeJS.Platform,
  getDesktop: () => Desktop | null,
  closeConnections: () => Promise<void>,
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
        // The page has no business with any other address.
      }
    },
    beforeQuit: async () => {
      const enough = new Promise<void>((resolve) => setTimeout(resolve, CLOSING_MAY_TAKE_MS))
      await Promise.race([closeConnections(), enough])
    },
    ended: () => process.exit(),
  }
  return { openProjectOf, events }
}
