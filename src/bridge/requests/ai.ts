/*
 * Declares the requests about AI settings, model lists, schema context and chat. Each entry only
 * pairs a channel with an argument count and a type; the work is done by the handler registered
 * under the same member name.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { AiChatRequest, AiChatResponse } from '@/shared/ai/aiChat'
import type {
  AiCloudProviderId,
  AiConfig,
  AiConfigPatch,
  AiProviderId,
  ModelDiscoveryResult,
} from '@/shared/ai/aiConfig'
import type { SchemaContextOptions, SchemaContextPreview } from '@/shared/ai/schemaContext'

/**
 * The counts include optional arguments: `listOllamaModels` has 1 although its address may be left
 * out. With a lower count, `RequestTable.answer` would drop the argument, and the compiler refuses
 * a number that doesn't fit the signature.
 */
export const ai = {
  getConfig: request<() => AiConfig>(IPC_CHANNELS.AI_GET_CONFIG, 0),
  updateConfig: request<(patch: AiConfigPatch) => AiConfig>(IPC_CHANNELS.AI_UPDATE_CONFIG, 1),
  /** An empty key deletes the stored one. */
  saveApiKey: request<(provider: AiCloudProviderId, apiKey: string) => { ok: true }>(
    IPC_CHANNELS.AI_SAVE_API_KEY,
    2,
  ),
  /** Without a key or base address the stored one is used. */
  listProviderModels: request<(provider: AiProviderId, apiKeyOrBaseUrl?: string) => ModelDiscoveryResult>(
    IPC_CHANNELS.AI_LIST_PROVIDER_MODELS,
    2,
  ),
  listOllamaModels: request<(baseUrl?: string) => string[]>(IPC_CHANNELS.AI_LIST_OLLAMA_MODELS, 1),
  getContextPreview: request<(connectionId: string, options?: SchemaContextOptions) => SchemaContextPreview>(
    IPC_CHANNELS.AI_GET_CONTEXT_PREVIEW,
    2,
  ),
  chat: request<(request: AiChatRequest) => AiChatResponse>(IPC_CHANNELS.AI_CHAT, 1),
}
