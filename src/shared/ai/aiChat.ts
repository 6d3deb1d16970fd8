import type { AiProviderId } from './aiProvider'
import type { SchemaContextPreview } from './schemaContext'

export interface AiChatRequest {
  connectionId: string
  prompt: string
  provider: AiProviderId
  /** Empty for the provider's default. */
  model: string
  ollamaBaseUrl?: string
  currentSql?: string
  currentSqlTitle?: string
  /** The last error that the database gave for `currentSql`. */
  currentSqlError?: string
  selectedTables?: string[]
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
