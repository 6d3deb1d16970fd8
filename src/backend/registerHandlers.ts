/*
 * Builds the table through which the page's requests reach the back end. One function for each
 * area adds its handlers to the same table, and gets the desktop, the stores or all services,
 * depending on what it works with. The table is handed out once it is filled. A new area needs its
 * call here, or the test that compares the handlers with REQUESTS fails.
 */
import { join } from 'node:path'
import { IPC_CHANNELS } from '@/bridge/channels'
import { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { registerSqlAiHandlers } from './ai/aiHandlers'
import { createCatalogLookup } from './ai/catalogLookup'
import { registerCoreAppHandlers } from './app/coreAppHandlers'
import { registerPreferenceHandlers } from './app/preferenceHandlers'
import { registerBackgroundHandlers } from './appearance/backgroundHandlers'
import { registerBrandKitHandlers } from './appearance/brandKitHandlers'
import { registerBriefcaseHandlers } from './briefcase/briefcaseHandlers'
import { registerConnectionHandlers } from './data/connectionHandlers'
import { registerQueryHandlers } from './data/queryHandlers'
import { registerSchemaHandlers } from './data/schemaHandlers'
import { registerSqlCheckHandlers } from './data/sqlCheckHandlers'
import { registerDesignerHandlers } from './designer/designerHandlers'
import { registerExportHandlers } from './exports/exportHandlers'
import { registerFederationHandlers } from './federation/federationHandlers'
import { registerInsightHandlers } from './insights/insightHandlers'
import { registerLibraryHandlers } from './library/libraryHandlers'
import { registerProjectHandlers } from './projects/projectHandlers'
import { registerSavedQueryHandlers } from './queries/savedQueryHandlers'
import { registerUnsavedQueryHandlers } from './queries/unsavedQueryHandlers'
import { registerSampleHandlers } from './samples/sampleHandlers'
import type { Services } from './services'
import { watchUnreadableFiles } from './stores/jsonFile'
import { registerWorksheetHandlers } from './worksheets/worksheetHandlers'

/** Every request has its handler before the first one is answered. */
export const registerHandlers = (
  desktop: Desktop,
  services: Services,
  programFolder: string,
): RequestTable => {
  const requests = new RequestTable()
  // The folder is resolved from the program's own location, so it doesn't depend on the directory
  // that the program was started in.
  registerCoreAppHandlers(requests, desktop, join(programFolder, 'assets'))
  registerPreferenceHandlers(requests)
  registerConnectionHandlers(requests, desktop, services)
  registerSchemaHandlers(requests, services)
  registerQueryHandlers(requests, services)
  // The library store goes along because deleting a query must also remove its assignment to a
  // group.
  registerSavedQueryHandlers(requests, services.savedQueryStore, services.libraryStore)
  // Unsaved queries get no library store: their handlers only keep, list and forget texts.
  registerUnsavedQueryHandlers(requests, services.unsavedQueryStore)
  registerInsightHandlers(requests, services.insightStore, services.libraryStore)
  registerExportHandlers(requests, desktop, services.routeConnection)
  registerBriefcaseHandlers(requests, desktop, join(programFolder, 'dist', 'briefcase'))
  registerSqlCheckHandlers(requests, services.providerRegistry)
  registerDesignerHandlers(requests)
  // The secrets, the catalog lookup and fetch are passed in as values, so these handlers can be
  // given others in their place.
  registerSqlAiHandlers(requests, {
    secrets: services.secretStore,
    lookUpCatalog: createCatalogLookup(services),
    fetch,
  })
  registerWorksheetHandlers(requests, desktop, services)
  registerLibraryHandlers(requests, services.libraryStore)
  registerProjectHandlers(requests, desktop, services)
  registerBackgroundHandlers(requests, desktop, services.backgroundStore)
  registerBrandKitHandlers(requests, desktop, services.brandKitStore)
  registerSampleHandlers(requests, services.samplePackRegistry)
  registerFederationHandlers(requests, services)
  // The window is looked up at each report and not once at the start, since it may be opened later
  // or replaced. While there is none, the report is dropped without an error.
  watchUnreadableFiles((path) => desktop.window?.send(IPC_CHANNELS.APP_FILE_UNREADABLE, path))
  return requests
}
