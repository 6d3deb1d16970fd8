import { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { registerCoreAppHandlers } from './app/coreAppHandlers'
import { registerExportHandlers } from './data/exportHandlers'
import { registerSqlCheckHandlers } from './data/sqlCheckHandlers'
import { registerLibraryHandlers } from './library/libraryHandlers'
import { registerProjectHandlers } from './projects/projectHandlers'
import { registerSavedQueryHandlers } from './queries/savedQueryHandlers'
import type { Services } from './services'

/** Every request has its handler before the first window opens. */
export const registerHandlers = (
  desktop: Desktop,
  services: Services,
  assetsFolder: string,
): RequestTable => {
  const requests = new RequestTable()
  registerCoreAppHandlers(requests, desktop, assetsFolder)
  registerSavedQueryHandlers(requests, services.savedQueryStore, services.libraryStore)
  registerExportHandlers(requests, desktop)
  registerSqlCheckHandlers(requests)
  registerLibraryHandlers(requests, services.libraryStore)
  registerProjectHandlers(requests)
  return requests
}
