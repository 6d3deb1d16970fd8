/*
 * Finds the schema catalog for a connection id, from the federation service or from the provider
 * registry's cache, depending on the kind of id.
 */
import type { Services } from '@/backend/services'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { isFederationConnectionId } from '@/shared/federation/federationConnectionId'

export type CatalogLookup = (connectionId: string) => Promise<SchemaCatalog | null>

/** Finds only open connections: a question to the assistant never opens one. */
export const createCatalogLookup =
  ({
    providerRegistry,
    federationService,
  }: Pick<Services, 'providerRegistry' | 'federationService'>): CatalogLookup =>
  async (connectionId) => {
    // A failure of the federation service becomes null, so callers have one case of "no catalog"
    // to handle.
    if (isFederationConnectionId(connectionId))
      return federationService.getCatalog(connectionId).catch(() => null)
    // The active profile is checked first: a cached catalog alone isn't enough.
    return providerRegistry.getActiveProfile(connectionId) && providerRegistry.getCachedCatalog(connectionId)
  }
