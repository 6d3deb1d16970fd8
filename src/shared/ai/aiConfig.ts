/** The hosted providers, which need a key. */
export const AI_CLOUD_PROVIDER_IDS = ['openrouter', 'openai', 'anthropic', 'gemini', 'grok'] as const

export type AiCloudProviderId = (typeof AI_CLOUD_PROVIDER_IDS)[number]

export const AI_PROVIDER_IDS = ['ollama', ...AI_CLOUD_PROVIDER_IDS] as const

export type AiProviderId = (typeof AI_PROVIDER_IDS)[number]

export const isValidAiProviderId = (value: unknown): value is AiProviderId =>
  AI_PROVIDER_IDS.some((id) => id === value)

export const isValidCloudAiProviderId = (value: unknown): value is AiCloudProviderId =>
  value !== 'ollama' && isValidAiProviderId(value)

export const byCloudProvider = <T>(
  make: (provider: AiCloudProviderId) => T,
): Record<AiCloudProviderId, T> => ({
  openrouter: make('openrouter'),
  openai: make('openai'),
  anthropic: make('anthropic'),
  gemini: make('gemini'),
  grok: make('grok'),
})

export const byProvider = <T>(make: (provider: AiProviderId) => T): Record<AiProviderId, T> => ({
  ollama: make('ollama'),
  ...byCloudProvider(make),
})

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

export interface AiModelOption {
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
