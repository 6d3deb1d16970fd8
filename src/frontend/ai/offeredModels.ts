import {
  AI_PROVIDER_IDS,
  type AiCloudProviderId,
  type AiConfig,
  type AiModelOption,
  type AiProviderId,
  byCloudProvider,
} from '@/shared/ai/aiConfig'
import { AI_PROVIDER_META, builtInModels, normalizeBaseUrl } from '@/shared/ai/aiProviders'

export type DraftKeys = Record<AiCloudProviderId, string>

/** A key that is only typed already shows what its provider offers. */
export const withDraftKeys = (config: AiConfig, draftKeys: DraftKeys): AiConfig => ({
  ...config,
  configuredProviders: byCloudProvider((id) => config.configuredProviders[id] || draftKeys[id].trim() !== ''),
})

export const getProviderModels = (config: AiConfig, provider: AiProviderId): AiModelOption[] => {
  const discovered = config.discoveredModels[provider]
  if (provider === 'ollama') return discovered
  if (!config.configuredProviders[provider]) return []
  return discovered.length > 0 ? discovered : builtInModels(provider)
}

export const getAvailableAiModels = (config: AiConfig): AiModelOption[] =>
  AI_PROVIDER_IDS.flatMap((provider) => getProviderModels(config, provider))

/** Never one of another provider: who gets to see the schema is the user's choice alone. */
export const findActiveModel = (config: AiConfig): AiModelOption | undefined => {
  const models = getProviderModels(config, config.provider)
  return models.find(({ id }) => id === config.model) ?? models[0]
}

export const describeModel = ({ provider, name }: AiModelOption): string =>
  `${AI_PROVIDER_META[provider].shortLabel} · ${name}`

const LOOPBACK_HOST = /^(localhost|127(\.\d+){3}|\[::1\])$/

/** Undefined when the server is on this machine. */
export const findRemoteOllamaHost = (baseUrl: string): string | undefined => {
  const address = normalizeBaseUrl(baseUrl)
  if (!URL.canParse(address)) return address
  const { hostname, host } = new URL(address)
  return LOOPBACK_HOST.test(hostname) ? undefined : host || address
}
