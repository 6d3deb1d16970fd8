import type { Desktop } from '@/desktop/desktop'
import { ProviderRegistry } from '@/providers/registry/providerRegistry'
import { BackgroundStore } from './appearance/backgroundStore'
import { ConnectionStore } from './connections/connectionStore'
import { LibraryStore } from './library/libraryStore'
import { SavedQueryStore } from './queries/savedQueryStore'
import { SecretStore } from './stores/secretStore'

/** One instance each, for the life of the program. They touch no file before they are asked. */
export const createServices = ({ encryption }: Pick<Desktop, 'encryption'>) => {
  const secretStore = new SecretStore(encryption)
  const connectionStore = new ConnectionStore(secretStore)
  return {
    backgroundStore: new BackgroundStore(),
    secretStore,
    connectionStore,
    savedQueryStore: new SavedQueryStore(),
    libraryStore: new LibraryStore(),
    providerRegistry: new ProviderRegistry(connectionStore),
  }
}

export type Services = ReturnType<typeof createServices>
