/*
 * Creates the backend's stores and services and wires them together by passing each one what it
 * depends on. The order of the constants follows those dependencies. Calling createServices again
 * would build a second, separate set, so callers should share the one result.
 */
import type { Desktop } from '@/desktop/desktop'
import { ProviderRegistry } from '@/providers/registry/providerRegistry'
import { BackgroundStore } from './appearance/backgroundStore'
import { BrandKitStore } from './appearance/brandKitStore'
import { ConnectionStore } from './connections/connectionStore'
import { createConnectionRouter } from './data/routeConnection'
import { FederationService } from './federation/federationService'
import { SavedSandboxStore } from './federation/savedSandboxStore'
import { InsightStore } from './insights/insightStore'
import { LibraryStore } from './library/libraryStore'
import { SavedQueryStore } from './queries/savedQueryStore'
import { UnsavedQueryStore } from './queries/unsavedQueryStore'
import { SamplePackRegistry } from './samples/samplePackRegistry'
import { openItemStore } from './stores/itemStoreAccess'
import { SecretStore } from './stores/secretStore'
import { WorksheetThreads } from './worksheets/worksheetThreads'

/** One instance each, for the life of the program. They touch no file before they are asked. */
export const createServices = ({ encryption }: Pick<Desktop, 'encryption'>) => {
  const secretStore = new SecretStore(encryption)
  // Gets the same secret store that is returned below, so both work on one instance.
  const connectionStore = new ConnectionStore(secretStore)
  const worksheetThreads = new WorksheetThreads()
  // The worksheet store belongs to worksheetThreads. The query and insight stores are opened with
  // this same instance, so it has to exist before them.
  const worksheetStore = worksheetThreads.store
  const savedQueryStore = openItemStore('savedQueries', new SavedQueryStore(), worksheetStore)
  const insightStore = openItemStore('insights', new InsightStore(), worksheetStore)
  const brandKitStore = new BrandKitStore()
  const providerRegistry = new ProviderRegistry(connectionStore)
  const savedSandboxStore = new SavedSandboxStore()
  // Takes the wrapped query store from openItemStore, not a bare SavedQueryStore, as do the other
  // users of saved queries below.
  const federationService = new FederationService({
    providers: providerRegistry,
    savedQueries: savedQueryStore,
  })
  // The router and the sample registry receive the very instances returned here. Creating a new
  // store inline for one of them would leave it working on a different object from the rest of the
  // program.
  return {
    backgroundStore: new BackgroundStore(),
    brandKitStore,
    secretStore,
    connectionStore,
    savedQueryStore,
    unsavedQueryStore: new UnsavedQueryStore(savedQueryStore),
    insightStore,
    worksheetThreads,
    worksheetStore,
    libraryStore: new LibraryStore(),
    providerRegistry,
    savedSandboxStore,
    federationService,
    routeConnection: createConnectionRouter({ providers: providerRegistry, federation: federationService }),
    samplePackRegistry: new SamplePackRegistry(
      connectionStore,
      {
        queries: savedQueryStore,
        insights: insightStore,
        worksheets: worksheetStore,
        brandKits: brandKitStore,
        sandboxes: savedSandboxStore,
      },
      providerRegistry,
    ),
  }
}

/**
 * Derived from the returned object, so a service added there appears in this type without further
 * edits.
 */
export type Services = ReturnType<typeof createServices>
