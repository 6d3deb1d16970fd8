import type { AiCloudProviderId, AiProviderId } from './aiProvider'
import type { AiModelOption } from './modelDiscovery'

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
