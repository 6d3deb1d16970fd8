import type { AiProviderId } from './aiConfig'
import type { SchemaContextPreview, WorkContext } from './schemaContext'

export interface AiChatRequest extends WorkContext {
  connectionId: string
  prompt: string
  provider: AiProviderId
  /** Empty for the provider's default. */
  model: string
  ollamaBaseUrl?: string
  /** Oldest first, without this prompt. */
  history: AiChatMessage[]
}

export interface AiChatMessage {
  id: string
  role: 'user' | 'assistant'
  content: string
  sqlDraft?: string
  /** The reply without its SQL block. */
  explanation?: string
  createdAt: string
}

export interface AiChatResponse {
  message: AiChatMessage
  sqlDraft?: string
  explanation: string
  /** What the provider was told for this reply. */
  contextPreview: SchemaContextPreview
}
