/** Another view's question for the assistant, taken by its drawer once it is open. */
export interface PendingAiPrompt {
  id: number
  prompt: string
  includeActiveQuery: boolean
}
