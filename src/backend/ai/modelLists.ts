/*
 * Turns the model list that a cloud provider sends into the options kept for that provider. A
 * reader chosen by provider picks the entries out of the payload; for OpenAI, Grok and Gemini it
 * also filters out models by id and sorts the rest by rank. The result then goes through
 * `dedupeModels`, which keeps the order, so the limit on the count cuts off the lowest ranked
 * models first.
 */
import type { AiCloudProviderId, AiModelOption, AiProviderId } from '@/shared/ai/aiConfig'
import { trimmed } from '@/shared/storedValues'
import { entriesOf } from './providerApis'

const MAX_DISCOVERED_MODELS_PER_PROVIDER = 500
export const MAX_MODEL_TEXT_LENGTH = 200

interface Named {
  id: string
  name: string
}

/**
 * The first name that is not blank wins, so callers pass them in order of preference; the id
 * stands in when there is none.
 */
export const readNamed = (id: unknown, ...names: unknown[]): Named => ({
  id: trimmed(id),
  name: names.map(trimmed).find(Boolean) ?? trimmed(id),
})

/** A list as it is kept: without repeats, and of a bounded size whatever was sent. */
export const dedupeModels = (provider: AiProviderId, models: Named[]): AiModelOption[] => {
  // A Map keeps the order of insertion, so the first entry with an id decides both its place and
  // its name.
  const names = new Map<string, string>()
  for (const { id, name } of models) if (id && !names.has(id)) names.set(id, name)
  return [...names].slice(0, MAX_DISCOVERED_MODELS_PER_PROVIDER).map(([id, name]) => ({
    id: id.slice(0, MAX_MODEL_TEXT_LENGTH),
    name: name.slice(0, MAX_MODEL_TEXT_LENGTH),
    provider,
  }))
}

/** Beginnings of ids, the best first. Where several fit, the longest counts. */
const OPENAI_RANKS = ['gpt-5', 'gpt-4.1', 'gpt-4o', 'o4', 'o3', 'o1', 'gpt-4']
const GEMINI_RANKS = [
  'gemini-2.5-pro',
  'gemini-2.5-flash',
  'gemini-2.5-flash-lite',
  'gemini-2.5',
  'gemini-2.0',
  'gemini-1.5',
  'gemini-',
]
const GROK_RANKS = ['grok-4', 'grok-3', 'grok-3-mini', 'grok-2', 'grok-']

const sortByRank = (models: Named[], ranks: string[]): Named[] => {
  // Trying long prefixes first lets `gemini-2.5-flash-lite-x` match `gemini-2.5-flash-lite` at
  // index 2 rather than `gemini-2.5-flash` at index 1. An id that fits no prefix gets
  // `ranks.length` and so sorts last.
  const longestFirst = ranks.toSorted((a, b) => b.length - a.length)
  const rankOf = ({ id }: Named) => {
    const prefix = longestFirst.find((prefix) => id.toLowerCase().startsWith(prefix))
    return prefix ? ranks.indexOf(prefix) : ranks.length
  }
  return models.toSorted((a, b) => rankOf(a) - rankOf(b) || a.id.localeCompare(b.id))
}

const OPENAI_INCLUDE_RE = /^(gpt-|o[1-9]|chatgpt-|ft:gpt-)/i
/**
 * Needed besides the include pattern, because an id such as `gpt-4o-audio` also begins like a chat
 * model.
 */
const OPENAI_EXCLUDE_RE =
  /embedding|moderation|whisper|tts|dall-e|audio|realtime|transcribe|search|similarity|babbage|davinci/i
const GEMINI_EXCLUDE_RE = /embedding|aqa|imagen|veo|tts|robotics|native-audio|live/i
const GROK_EXCLUDE_RE = /image|imagine|video|embedding/i

/** Those that can chat; all of them where none is known to. */
const preferChatModels = (models: Named[], canChat: (id: string) => boolean): Named[] => {
  const chatModels = models.filter(({ id }) => id && canChat(id))
  return chatModels.length > 0 ? chatModels : models
}

const readers: Record<AiCloudProviderId, (payload: unknown) => Named[]> = {
  openrouter: (payload) => entriesOf(payload, 'data').map(({ id, name }) => readNamed(id, name)),
  anthropic: (payload) =>
    entriesOf(payload, 'data').map(({ id, display_name, name }) => readNamed(id, display_name, name)),
  openai: (payload) => {
    const models = entriesOf(payload, 'data').map(({ id }) => readNamed(id))
    const canChat = (id: string) => OPENAI_INCLUDE_RE.test(id) && !OPENAI_EXCLUDE_RE.test(id)
    return sortByRank(preferChatModels(models, canChat), OPENAI_RANKS)
  },
  grok: (payload) => {
    const models = entriesOf(payload, 'data').map(({ id, name }) => readNamed(id, name))
    return sortByRank(
      preferChatModels(models, (id) => !GROK_EXCLUDE_RE.test(id)),
      GROK_RANKS,
    )
  },
  gemini: (payload) => {
    // A model that lists no methods is kept; one is ruled out when its list lacks
    // `generateContent`. The `models/` prefix has to go before sorting, as ranks are matched from
    // the start of the id. There is no fallback to the full list here, so the result can be empty.
    const models = entriesOf(payload, 'models')
      .filter(({ supportedGenerationMethods: can }) => !Array.isArray(can) || can.includes('generateContent'))
      .map(({ name, displayName }) => readNamed(trimmed(name).replace(/^models\//, ''), displayName))
      .filter(({ id }) => !GEMINI_EXCLUDE_RE.test(id))
    return sortByRank(models, GEMINI_RANKS)
  },
}

export const parseProviderModelsPayload = (provider: AiCloudProviderId, payload: unknown): AiModelOption[] =>
  dedupeModels(provider, readers[provider](payload))
