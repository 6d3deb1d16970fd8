/** The hosted providers, which need a key. */
const AI_CLOUD_PROVIDER_IDS = ['openrouter', 'openai', 'anthropic', 'gemini', 'grok'] as const
export type AiCloudProviderId = (typeof AI_CLOUD_PROVIDER_IDS)[number]

const AI_PROVIDER_IDS = ['ollama', ...AI_CLOUD_PROVIDER_IDS] as const
export type AiProviderId = (typeof AI_PROVIDER_IDS)[number]
