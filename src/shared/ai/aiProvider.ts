/** The hosted providers, which need a key. */
export type AiCloudProviderId = 'openrouter' | 'openai' | 'anthropic' | 'gemini' | 'grok'

export type AiProviderId = 'ollama' | AiCloudProviderId
