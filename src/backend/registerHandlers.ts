import { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { registerCoreAppHandlers } from './app/coreAppHandlers'
import { registerProjectHandlers } from './projects/projectHandlers'

/** Every request has its handler before the first window opens. */
export const registerHandlers = (desktop: Desktop, assetsFolder: string): RequestTable => {
  const requests = new RequestTable()
  registerCoreAppHandlers(requests, desktop, assetsFolder)
  registerProjectHandlers(requests)
  return requests
}
