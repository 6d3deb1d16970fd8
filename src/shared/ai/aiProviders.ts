import type { AiCloudProviderId, AiModelOption, AiProviderId } from './aiConfig'

export const DEFAULT_OLLAMA_BASE_URL = 'http://127.0.0.1:11434'

export const DEFAULT_OLLAMA_MODEL = 'llama3'

/** "localhost:11434" is typed as often as with its scheme. */
export const normalizeBaseUrl = (url: string | undefined): string =>
  (url?.trim() || DEFAULT_OLLAMA_BASE_URL).replace(/\/+$/, '').replace(/^(?!\w+:\/\/)/, 'http://')

export const AI_PROVIDER_META: Record<
  AiProviderId,
  { label: string; shortLabel: string; placeholder: string }
> = {
  ollama: { label: 'Local Ollama', shortLabel: 'Ollama', placeholder: DEFAULT_OLLAMA_BASE_URL },
  openrouter: { label: 'OpenRouter', shortLabel: 'OpenRouter', placeholder: 'sk-or-...' },
  openai: { label: 'OpenAI', shortLabel: 'OpenAI', placeholder: 'sk-proj-...' },
  anthropic: { label: 'Claude (Anthropic)', shortLabel: 'Claude', placeholder: 'sk-ant-...' },
  gemini: { label: 'Gemini (Google)', shortLabel: 'Gemini', placeholder: 'AIza...' },
  grok: { label: 'Grok (xAI)', shortLabel: 'Grok', placeholder: 'xai-...' },
}

/** Names by id. */
const DEFAULT_PROVIDER_MODELS: Record<AiCloudProviderId, Record<string, string>> = {
  openrouter: {
    'openrouter/auto': 'Auto (Best for prompt)',
    'anthropic/claude-sonnet-4': 'Anthropic: Claude Sonnet 4',
    'openai/gpt-4.1': 'OpenAI: GPT-4.1',
    'openai/o4-mini': 'OpenAI: o4-mini',
    'google/gemini-2.5-pro': 'Google: Gemini 2.5 Pro',
    'deepseek/deepseek-r1': 'DeepSeek: R1',
  },
  openai: {
    'gpt-4.1': 'GPT-4.1',
    'gpt-4.1-mini': 'GPT-4.1 mini',
    'gpt-4o': 'GPT-4o',
    'gpt-4o-mini': 'GPT-4o mini',
    o3: 'o3',
    'o4-mini': 'o4-mini',
  },
  anthropic: {
    'claude-opus-4-1': 'Claude Opus 4.1',
    'claude-sonnet-4-0': 'Claude Sonnet 4',
    'claude-3-7-sonnet-latest': 'Claude 3.7 Sonnet',
    'claude-3-5-haiku-latest': 'Claude 3.5 Haiku',
  },
  gemini: {
    'gemini-2.5-pro': 'Gemini 2.5 Pro',
    'gemini-2.5-flash': 'Gemini 2.5 Flash',
    'gemini-2.5-flash-lite': 'Gemini 2.5 Flash-Lite',
    'gemini-2.0-flash': 'Gemini 2.0 Flash',
  },
  grok: { 'grok-4': 'Grok 4', 'grok-3': 'Grok 3', 'grok-3-mini': 'Grok 3 Mini', 'grok-2-latest': 'Grok 2' },
}

/** The models to offer while a provider's own list can't be loaded. */
export const builtInModels = (provider: AiCloudProviderId): AiModelOption[] =>
  Object.entries(DEFAULT_PROVIDER_MODELS[provider]).map(([id, name]) => ({ id, name, provider }))
