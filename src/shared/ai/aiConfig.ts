/** The hosted providers, which need a key. */
export const AI_CLOUD_PROVIDERS = ['openrouter', 'openai', 'anthropic', 'gemini', 'grok'] as const

export type AiCloudProviderId = (typeof AI_CLOUD_PROVIDERS)[number]

export type AiProviderId = 'ollama' | AiCloudProviderId

export interface AiConfig {
  provider: AiProviderId
  /** Empty when none is chosen or found. */
  model: string
  ollamaBaseUrl: string
  /** Whether a key is stored; the keys themselves never reach the window. */
  configuredProviders: Record<AiCloudProviderId, boolean>
  discoveredModels: Record<AiProviderId, AiModelOption[]>
}

export interface AiConfigPatch {
  provider?: AiProviderId
  model?: string
  ollamaBaseUrl?: string
  /** Replaces the lists of the providers it names. */
  discoveredModels?: Partial<Record<AiProviderId, AiModelOption[]>>
}

interface AiModelOption {
  /** As the provider expects it. */
  id: string
  name: string
  provider: AiProviderId
}

export interface ModelDiscoveryResult {
  provider: AiProviderId
  models: AiModelOption[]
  /** The provider's own list, or the built-in one in its place. */
  source: 'live' | 'catalog'
  warning?: string
}
