import type { AiCloudProviderId } from '@/shared/ai/aiConfig'

/** Where the secret store keeps a hosted provider's API key. */
export const providerSecretKey = (provider: AiCloudProviderId): string => `ai:${provider}:apiKey`
