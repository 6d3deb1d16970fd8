import { randomUUID } from 'node:crypto'
import type { AiChatRequest, AiChatResponse } from '@/shared/ai/aiChat'
import { isValidCloudAiProviderId } from '@/shared/ai/aiConfig'
import { AI_PROVIDER_META, DEFAULT_OLLAMA_MODEL, normalizeBaseUrl } from '@/shared/ai/aiProviders'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { readErrorCode } from '@/shared/errorCode'
import { extractErrorMessage } from '@/shared/errorMessage'
import { buildSchemaContext } from './buildSchemaContext'
import { buildSystemPrompt, buildUserMessages, parseAssistantResponse, withoutThoughts } from './chatMessages'
import { CHAT_COMPLETIONS, type ChatProtocol, type Fetch, HOSTED_APIS } from './providerApis'

interface Endpoint {
  /** The provider's name in error messages. */
  name: string
  url: string
  headers: Record<string, string>
  protocol: ChatProtocol
  defaultModel: string
}

const findEndpoint = ({ provider, ollamaBaseUrl }: AiChatRequest, apiKey: string): Endpoint => {
  if (provider === 'ollama') {
    const url = `${normalizeBaseUrl(ollamaBaseUrl)}/v1/chat/completions`
    return {
      name: 'Ollama',
      url,
      headers: {},
      protocol: CHAT_COMPLETIONS,
      defaultModel: DEFAULT_OLLAMA_MODEL,
    }
  }
  if (!isValidCloudAiProviderId(provider)) throw new Error(`Unsupported AI provider: ${provider}`)
  const { label } = AI_PROVIDER_META[provider]
  if (!apiKey) throw new Error(`${label} API key is not configured. Add your key in API Keys & Model.`)
  // No header can carry such a key, and `fetch` would fail as if the network had.
  if (/\P{ASCII}/u.test(apiKey))
    throw new Error(`${label} API key holds a character that no key has. Paste it again in API Keys & Model.`)
  const { origin, chat } = HOSTED_APIS[provider]
  const name = provider === 'anthropic' ? 'Anthropic' : label
  return { ...chat, name, url: origin + chat.path, headers: chat.headers(apiKey) }
}

/** Node says only "fetch failed", and keeps the reason in the cause. */
const explainNetworkFailure = (error: unknown, { name, url }: Endpoint): string => {
  const cause = (error instanceof Error && error.cause) || error
  const where = `${name} at ${(URL.canParse(url) && new URL(url).host) || url}`
  return readErrorCode(cause) === 'UND_ERR_HEADERS_TIMEOUT'
    ? `${where} did not answer within five minutes. A smaller model may be quicker.`
    : `Could not reach ${where}: ${extractErrorMessage(cause)}`
}

const post = async (fetch: Fetch, endpoint: Endpoint, body: Record<string, unknown>): Promise<unknown> => {
  const { name, url, headers } = endpoint
  const response = await fetch(url, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...headers },
    body: JSON.stringify(body),
  }).catch((error: unknown) => {
    throw new Error(explainNetworkFailure(error, endpoint))
  })
  if (response.ok) {
    return response.json().catch((error: unknown) => {
      // The parser's error quotes a piece of the body. `blankKey` wouldn't find part of a key in it.
      const isGarbled = error instanceof SyntaxError
      throw new Error(
        isGarbled ? `${name}'s reply is not valid JSON.` : explainNetworkFailure(error, endpoint),
      )
    })
  }
  const text = await response.text().catch(() => response.statusText)
  // Reasoning models take no temperature but their own.
  const { temperature, ...plainBody } = body
  if (response.status === 400 && temperature !== undefined && text.includes('temperature'))
    return post(fetch, endpoint, plainBody)
  throw new Error(`${name} request failed (${response.status}): ${text}`)
}

/** An error is shown, and then sent to the next provider as part of the chat. It mustn't contain the key. */
const blankKey = (text: string, apiKey: string): string =>
  [apiKey, JSON.stringify(apiKey).slice(1, -1)]
    .filter(Boolean)
    .reduce((blanked, spelling) => blanked.replaceAll(spelling, '••••'), text)

/** One turn of the chat. The draft is only ever text. */
export const generateSqlWithAi = async (
  fetch: Fetch,
  request: AiChatRequest,
  catalog: SchemaCatalog,
  apiKey: string,
): Promise<AiChatResponse> => {
  const contextPreview = buildSchemaContext(catalog, { ...request, promptHint: request.prompt })
  const endpoint = findEndpoint(request, apiKey)
  const body = endpoint.protocol.writeBody(
    request.model || endpoint.defaultModel,
    buildSystemPrompt(catalog.dialect, contextPreview.schemaDdl),
    buildUserMessages(request),
  )
  const payload = await post(fetch, endpoint, body).catch((error: unknown) => {
    throw new Error(blankKey(extractErrorMessage(error), apiKey))
  })
  const reply = withoutThoughts(endpoint.protocol.readReply(payload))
  const parsed = parseAssistantResponse(reply)
  const content = reply.trim() || parsed.explanation
  return {
    message: { id: randomUUID(), role: 'assistant', content, ...parsed, createdAt: new Date().toISOString() },
    ...parsed,
    contextPreview,
  }
}
