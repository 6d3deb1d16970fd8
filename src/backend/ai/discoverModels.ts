/*
 * Finds out which models a provider offers. Ollama is asked at its base URL, and a failure there
 * gives an empty list with a warning. Hosted providers are asked with an API key, and a failed
 * request falls back to the built-in list, marked as `catalog` instead of `live`.
 */
import type { AiCloudProviderId, AiProviderId, ModelDiscoveryResult } from '@/shared/ai/aiConfig'
import { builtInModels, normalizeBaseUrl } from '@/shared/ai/aiProviders'
import { isRecord } from '@/shared/isRecord'
import { trimmed } from '@/shared/storedValues'
import { parseProviderModelsPayload } from './modelLists'
import { entriesOf, type Fetch, HOSTED_APIS } from './providerApis'

/**
 * Saving a key cuts it to this length, so a stored key doesn't fail the length check below.
 */
export const MAX_AI_API_KEY_LENGTH = 512

const DISCOVERY_MS = 4000
const ACCEPT_JSON = { Accept: 'application/json' }

/** Empty on any failure. A server that only speaks OpenAI's protocol is listed, too. */
export const listOllamaModels = async (fetch: Fetch, baseUrl?: string): Promise<string[]> => {
  // One signal serves both requests, so together they get four seconds, not four each.
  const signal = AbortSignal.timeout(DISCOVERY_MS)
  const ask = (path: string): Promise<unknown> =>
    fetch(normalizeBaseUrl(baseUrl) + path, { headers: ACCEPT_JSON, signal })
      .then((response) => (response.ok ? response.json() : null))
      .catch(() => null)

  const tags = await ask('/api/tags')
  // An empty `models` array is an answer too: Ollama runs but has nothing installed. The second
  // address is tried only if there is no such array.
  const names =
    isRecord(tags) && Array.isArray(tags.models)
      ? entriesOf(tags, 'models').map(({ name, model }) => name || model)
      : entriesOf(await ask('/v1/models'), 'data').map(({ id }) => id)
  return names.map(trimmed).filter(Boolean)
}

const discoverOllamaModels = async (fetch: Fetch, baseUrl: string): Promise<ModelDiscoveryResult> => {
  const names = await listOllamaModels(fetch, baseUrl)
  return {
    provider: 'ollama',
    models: names.map((id) => ({ id, name: id, provider: 'ollama' })),
    source: 'live',
    ...(names.length === 0 && { warning: 'Ollama is not running locally or has no models installed.' }),
  }
}

const discoverHostedModels = async (
  fetch: Fetch,
  provider: AiCloudProviderId,
  key: string,
): Promise<ModelDiscoveryResult> => {
  // The one failure that rejects. No request is made, and no fallback list hides that the key is
  // unusable.
  if (!key || key.length > MAX_AI_API_KEY_LENGTH) throw new Error('API key cannot be empty')
  const fallBack = (reason: string): ModelDiscoveryResult => ({
    provider,
    models: builtInModels(provider),
    source: 'catalog',
    warning: `${reason}; using built-in model list.`,
  })
  const { origin, models: list } = HOSTED_APIS[provider]
  try {
    const response = await fetch(origin + list.path, {
      headers: { ...ACCEPT_JSON, ...list.headers(key) },
      signal: AbortSignal.timeout(DISCOVERY_MS),
    })
    // A refused key gets a message of its own, since the user can act on it; other statuses are
    // reported by number.
    if (response.status === 401 || response.status === 403)
      return fallBack('API key was rejected by provider')
    if (!response.ok) return fallBack(`Could not load live models (HTTP ${response.status})`)
    const models = parseProviderModelsPayload(provider, await response.json())
    return models.length > 0 ? { provider, models, source: 'live' } : fallBack('Provider returned no models')
  } catch {
    // Network errors, the timeout and a body that isn't JSON all end here.
    return fallBack('Could not load live models')
  }
}

/**
 * The last argument is a base URL for Ollama and an API key for the others.
 */
export const discoverProviderModels = (
  fetch: Fetch,
  provider: AiProviderId,
  apiKeyOrBaseUrl: string,
): Promise<ModelDiscoveryResult> =>
  provider === 'ollama'
    ? discoverOllamaModels(fetch, apiKeyOrBaseUrl)
    : discoverHostedModels(fetch, provider, apiKeyOrBaseUrl.trim())
