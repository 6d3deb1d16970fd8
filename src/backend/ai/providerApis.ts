/*
 * Describes for each hosted provider where its API is, how a key goes into the headers, what a
 * chat request looks like and how the answer is read. Four of the five providers share the chat
 * completions protocol and Anthropic has its own, so a caller can look up `HOSTED_APIS` and use
 * the `ChatProtocol` functions without telling providers apart. Replies are read through
 * `entriesOf`, so an unexpected shape gives an empty text instead of an exception.
 */
import type { AiCloudProviderId } from '@/shared/ai/aiConfig'
import { isRecord } from '@/shared/isRecord'

export interface Turn {
  role: 'user' | 'assistant'
  content: string
}

/** How a chat is put to a provider, and where the answer stands. */
export interface ChatProtocol {
  writeBody: (model: string, system: string, turns: Turn[]) => Record<string, unknown>
  readReply: (payload: unknown) => string
}

/** The objects in one of a reply's lists; none where the reply has another shape. */
export const entriesOf = (payload: unknown, name: string): Record<string, unknown>[] => {
  const list = isRecord(payload) && payload[name]
  // Entries that are not objects, such as null, are dropped, so callers can destructure what is
  // left without a check.
  return Array.isArray(list) ? list.filter(isRecord) : []
}

export const CHAT_COMPLETIONS: ChatProtocol = {
  writeBody: (model, system, turns) => ({
    model,
    temperature: 0.1,
    messages: [{ role: 'system', content: system }, ...turns],
  }),
  readReply: (payload) => {
    // Only the first choice is read; with an empty list the optional access gives undefined and
    // the reply becomes an empty text.
    const message = entriesOf(payload, 'choices')[0]?.message
    return isRecord(message) && typeof message.content === 'string' ? message.content : ''
  },
}

const MESSAGES: ChatProtocol = {
  // The system text is a field of its own here, not a first message. The Messages API requires
  // `max_tokens`, and a longer answer is cut off at that number of tokens.
  writeBody: (model, system, messages) => ({ model, max_tokens: 2048, system, messages }),
  readReply: (payload) =>
    entriesOf(payload, 'content')
      .filter(({ type }) => type === 'text')
      .map(({ text }) => text)
      .join('\n'),
}

type KeyHeaders = (key: string) => Record<string, string>

interface HostedApi {
  origin: string
  chat: { path: string; headers: KeyHeaders; protocol: ChatProtocol; defaultModel: string }
  /**
   * Chat and model list have separate headers because they can differ: Gemini takes a bearer token
   * for chat but `x-goog-api-key` for its list.
   */
  models: { path: string; headers: KeyHeaders }
}

const bearer: KeyHeaders = (key) => ({ Authorization: `Bearer ${key}` })
const anthropicKey: KeyHeaders = (key) => ({ 'x-api-key': key, 'anthropic-version': '2023-06-01' })

const completions = (path: string, defaultModel: string) => ({
  path,
  headers: bearer,
  protocol: CHAT_COMPLETIONS,
  defaultModel,
})

/** The only addresses that a key is ever sent to. No setting changes them. */
export const HOSTED_APIS: Record<AiCloudProviderId, HostedApi> = {
  openrouter: {
    origin: 'https://openrouter.ai',
    chat: completions('/api/v1/chat/completions', 'openrouter/auto'),
    models: { path: '/api/v1/models', headers: bearer },
  },
  openai: {
    origin: 'https://api.openai.com',
    chat: completions('/v1/chat/completions', 'gpt-4o-mini'),
    models: { path: '/v1/models', headers: bearer },
  },
  anthropic: {
    origin: 'https://api.anthropic.com',
    chat: {
      path: '/v1/messages',
      headers: anthropicKey,
      protocol: MESSAGES,
      defaultModel: 'claude-sonnet-4-0',
    },
    models: { path: '/v1/models', headers: anthropicKey },
  },
  gemini: {
    origin: 'https://generativelanguage.googleapis.com',
    chat: completions('/v1beta/openai/chat/completions', 'gemini-2.5-flash'),
    models: { path: '/v1beta/models?pageSize=200', headers: (key) => ({ 'x-goog-api-key': key }) },
  },
  grok: {
    origin: 'https://api.x.ai',
    chat: completions('/v1/chat/completions', 'grok-3-mini'),
    models: { path: '/v1/models', headers: bearer },
  },
}

export type Fetch = (url: string, init: RequestInit) => Promise<Response>

/** A redirect would carry the schema, and every key header but `Authorization`, to a host nobody chose. */
export const withoutRedirects =
  (fetch: Fetch): Fetch =>
  (url, init) =>
    fetch(url, { ...init, redirect: 'error' })
