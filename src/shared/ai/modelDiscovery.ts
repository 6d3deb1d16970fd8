import type { AiProviderId } from './aiProvider'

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
