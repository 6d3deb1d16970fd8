/*
 * Registers the handlers of the `ai` request group, which configure the SQL assistant, list
 * models, preview the schema context and run a chat turn. The handlers share one preferences
 * store, one secret store and one wrapped `fetch`. Preferences and keys stay apart: a key goes
 * into the secret store, and the configuration reports just whether a provider has one. Context
 * previews and chats both depend on a catalog from `lookUpCatalog`, and fail with a readable error
 * when there is none.
 */
import type { SecretStore } from '@/backend/stores/secretStore'
import type { RequestTable } from '@/bridge/requestTable'
import {
  AI_CLOUD_PROVIDER_IDS,
  type AiConfig,
  type AiProviderId,
  byCloudProvider,
  isValidAiProviderId,
  isValidCloudAiProviderId,
} from '@/shared/ai/aiConfig'
import { trimmed } from '@/shared/storedValues'
import { AiPrefsStore } from './aiPrefsStore'
import { buildSchemaContext } from './buildSchemaContext'
import type { CatalogLookup } from './catalogLookup'
import { discoverProviderModels, listOllamaModels, MAX_AI_API_KEY_LENGTH } from './discoverModels'
import { generateSqlWithAi } from './generateSqlWithAi'
import { type Fetch, withoutRedirects } from './providerApis'
import { providerSecretKey } from './providerSecretKey'

interface AiServices {
  secrets: SecretStore
  lookUpCatalog: CatalogLookup
  fetch: Fetch
}

export const registerSqlAiHandlers = (requests: RequestTable, services: AiServices): void => {
  const { secrets, lookUpCatalog } = services
  const fetch = withoutRedirects(services.fetch)
  const prefs = new AiPrefsStore()

  /** Empty for Ollama, and where none is stored. */
  const readKey = async (provider: AiProviderId): Promise<string> =>
    (isValidCloudAiProviderId(provider) && (await secrets.getSecret(providerSecretKey(provider)))) || ''

  // Turns a missing catalog into an error, so that both callers can pass the result on without a
  // null check.
  const resolveSchemaCatalog = async (connectionId: string) => {
    const catalog = await lookUpCatalog(connectionId)
    if (catalog) return catalog
    throw new Error(
      `No schema catalog is loaded for connection "${connectionId}". Connect to the data source first.`,
    )
  }

  const buildAiConfig = async (): Promise<AiConfig> => {
    const stored = prefs.read()
    // The Ollama request and the secret lookups run side by side. `configured` holds a provider's
    // id where a key exists and `false` elsewhere, which is why `includes` is enough below.
    const [{ models }, configured] = await Promise.all([
      discoverProviderModels(fetch, 'ollama', stored.ollamaBaseUrl),
      Promise.all(
        AI_CLOUD_PROVIDER_IDS.map(async (id) => (await secrets.hasSecret(providerSecretKey(id))) && id),
      ),
    ])
    // An Ollama server that doesn't answer yields no models, so the remembered list stays in
    // place. The merged result is returned but not written back to the preferences.
    return {
      ...stored,
      model: stored.model || (models[0]?.id ?? ''),
      configuredProviders: byCloudProvider((id) => configured.includes(id)),
      discoveredModels: { ...stored.discoveredModels, ...(models.length > 0 && { ollama: models }) },
    }
  }

  requests.handle('ai', {
    getConfig: buildAiConfig,
    // The store is written before the configuration is built again, so the reply already contains
    // the patch.
    updateConfig: (patch) => {
      prefs.update(patch)
      return buildAiConfig()
    },
    saveApiKey: async (provider, apiKey) => {
      if (!isValidCloudAiProviderId(provider)) throw new Error(`Unsupported cloud AI provider: ${provider}`)
      const key = trimmed(apiKey).slice(0, MAX_AI_API_KEY_LENGTH)
      await secrets.setSecret(providerSecretKey(provider), key)
      // Clearing a key also clears that provider's remembered models. The patch names one
      // provider, and the store keeps the lists of the others.
      if (!key) prefs.update({ discoveredModels: { [provider]: [] } })
      return { ok: true }
    },
    listProviderModels: async (provider, apiKeyOrBaseUrl) => {
      if (!isValidAiProviderId(provider)) throw new Error(`Unsupported AI provider: ${provider}`)
      // What the user has just typed wins over what is stored, so a key or address can be tried
      // before it is saved.
      const credential =
        trimmed(apiKeyOrBaseUrl) ||
        (provider === 'ollama' ? prefs.read().ollamaBaseUrl : await readKey(provider))
      const result = await discoverProviderModels(fetch, provider, credential)
      // Reached only when discovery resolves; a missing cloud key rejects first and leaves the old
      // list. A built-in fallback list is remembered just like a live one.
      prefs.update({ discoveredModels: { [provider]: result.models } })
      return result
    },
    listOllamaModels: (baseUrl) => listOllamaModels(fetch, baseUrl),
    getContextPreview: async (connectionId, options) =>
      buildSchemaContext(await resolveSchemaCatalog(connectionId), options),
    chat: async (request) => {
      // The catalog comes first, so a chat about an unconnected source fails before its key is
      // read.
      const catalog = await resolveSchemaCatalog(request.connectionId)
      return generateSqlWithAi(fetch, request, catalog, await readKey(request.provider))
    },
  })
}
