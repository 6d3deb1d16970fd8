/*
 * Holds the conversation with the assistant and sends its questions. A question is joined with the
 * work at hand from the workbench store and the model from the settings store, and the reply or
 * the error is added as a further turn. One question is under way at a time, with `sendingTo` as
 * the lock. Beside that, it fetches previews of what a request would contain, where the latest one
 * wins.
 */
import { create } from 'zustand'
import { useOnboardingStore } from '@/frontend/onboarding/onboardingStore'
import { reportFailure, showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { AiChatMessage } from '@/shared/ai/aiChat'
import type { AiProviderId } from '@/shared/ai/aiConfig'
import { mayQuoteRowValues } from '@/shared/ai/mayQuoteRowValues'
import type { SchemaContextPreview } from '@/shared/ai/schemaContext'
import { extractErrorMessage } from '@/shared/errorMessage'
import { createLatestRequest } from '@/shared/latestRequest'
import { selectActiveModel, setConfigCollapsed, useAiSettingsStore } from './aiSettingsStore'
import type { DraftTarget } from './takeDraft'
import { findWorkAtHand, toWorkContext } from './workAtHand'

export type Turn =
  | { kind: 'question' | 'failure'; message: AiChatMessage }
  | {
      kind: 'answer'
      message: AiChatMessage
      /**
       * Fixed when the question is sent, so a draft stays tied to the database it was written for.
       */
      target: DraftTarget
      /** The error text sent with the question may have held row values, so the draft may hold them too. */
      quotesRows: boolean
    }

/** Outlives the drawer, but not the page. */
interface Conversation {
  /**
   * Failures are turns too and go along as history with the next question.
   */
  turns: Turn[]
  prompt: string
  includeActiveQuery: boolean
  /** The provider whose answer is awaited. */
  sendingTo: AiProviderId | null
  contextPreview: SchemaContextPreview | null
  payloadDisclosureOpen: boolean
  payloadLoading: boolean
  contextModalOpen: boolean
}

export const useConversationStore = create<Conversation>(() => ({
  turns: [],
  prompt: '',
  includeActiveQuery: true,
  sendingTo: null,
  contextPreview: null,
  payloadDisclosureOpen: false,
  payloadLoading: false,
  contextModalOpen: false,
}))

const { getState: get, setState: set } = useConversationStore

/**
 * Reads both stores at the moment of the call, so changes to them must be made before it.
 */
const describeWork = () => {
  const state = useWorkbenchStore.getState()
  const work = findWorkAtHand(state, get().includeActiveQuery)
  return { connectionId: work.connectionId, context: toWorkContext(work, state) }
}

export const setPrompt = (prompt: string): void => set({ prompt })

/**
 * Compares the objects themselves, so another turn with the same text stays.
 */
export const dismissTurn = (turn: Turn): void => set({ turns: get().turns.filter((other) => other !== turn) })

const append = (turn: Turn) => set({ turns: [...get().turns, turn] })

const messageOf = (role: AiChatMessage['role'], content: string): AiChatMessage => ({
  id: crypto.randomUUID(),
  role,
  content,
  createdAt: new Date().toISOString(),
})

/** Sends the given prompt, or else the input line. */
export const sendPrompt = async (given?: string): Promise<void> => {
  const prompt = (given ?? get().prompt).trim()
  // `sendingTo` is set below without an await in between, so a second call can't slip through.
  if (!prompt || get().sendingTo) return
  const { connectionId, context } = describeWork()
  if (!connectionId)
    return showToast('Connect to a database first so the assistant can read your schema', 'error')
  // Model and address come from one snapshot, so a change during the request can't mix them.
  const settings = useAiSettingsStore.getState()
  const model = selectActiveModel(settings)
  if (!model) {
    // A question from elsewhere would be lost here; one from the input line is still there.
    if (given) setPrompt(given)
    setConfigCollapsed(false)
    return showToast('Configure an API key or local Ollama model first')
  }

  // Taken before the question is added, since that travels separately as `prompt`. The first
  // request thus has an empty history.
  const history = get().turns.map(({ message }) => message)
  append({ kind: 'question', message: messageOf('user', prompt) })
  // The input line is emptied only if the question came from it; otherwise it may hold something
  // the user is still typing.
  set({ sendingTo: model.provider, ...(!given && { prompt: '' }) })
  try {
    const { message, contextPreview } = await workbench.ai.chat({
      connectionId,
      prompt,
      provider: model.provider,
      model: model.id,
      ollamaBaseUrl: settings.aiConfig.ollamaBaseUrl,
      ...context,
      history,
    })
    append({
      kind: 'answer',
      message,
      target: { connectionId, dialect: contextPreview.dialect },
      quotesRows: mayQuoteRowValues(contextPreview.includedQueryError),
    })
    set({ contextPreview })
    void useOnboardingStore.getState().completeChecklistStep('try_schema_only_ai')
  } catch (error) {
    const text = extractErrorMessage(error) || 'Assistant request failed.'
    // Shown in the conversation as the assistant's turn, in the place where the answer would have
    // been.
    append({ kind: 'failure', message: messageOf('assistant', text) })
  } finally {
    set({ sendingTo: null })
  }
}

const previewRequests = createLatestRequest()

/** Fetches what the next request would send. On failure no preview is left, rather than an old one. */
const loadPreview = async (failure: string): Promise<void> => {
  // Begun before the connection is checked, so that an older answer can't bring back a preview
  // after it was cleared.
  const isLatest = previewRequests.begin()
  const { connectionId, context } = describeWork()
  if (!connectionId) return set({ contextPreview: null, payloadLoading: false })
  const contextPreview = await workbench.ai
    .getContextPreview(connectionId, { promptHint: get().prompt.trim() || undefined, ...context })
    .catch((error: unknown) => {
      if (isLatest()) reportFailure(error, failure)
      return null
    })
  // A stale answer leaves the loading mark alone, as the newer request is still running.
  if (isLatest()) set({ contextPreview, payloadLoading: false })
}

const showPayload = (): Promise<void> => {
  set({ payloadDisclosureOpen: true, payloadLoading: true })
  return loadPreview('Failed to load schema payload')
}

export const togglePayload = async (): Promise<void> =>
  get().payloadDisclosureOpen ? set({ payloadDisclosureOpen: false }) : showPayload()

export const toggleActiveQuery = async (): Promise<void> => {
  // Must change first, because the preview reads it through `describeWork`.
  set({ includeActiveQuery: !get().includeActiveQuery })
  if (get().payloadDisclosureOpen) await showPayload()
}

export const openInspector = async (): Promise<void> => {
  // Goes on without a connection: `loadPreview` then clears the preview, and with null there the
  // dialog stays closed.
  if (!describeWork().connectionId) showToast('Connect to a database to inspect live schema DDL payload')
  await loadPreview('Failed to load schema context')
  set({ contextModalOpen: get().contextPreview !== null })
}

export const closeInspector = (): void => set({ contextModalOpen: false })

/** Sends the question that another view has left for the assistant. */
export const takePendingPrompt = async (): Promise<void> => {
  const { pendingAiPrompt, consumePendingAiPrompt } = useWorkbenchStore.getState()
  if (!pendingAiPrompt) return
  // Cleared before anything is sent, so that a second run of the drawer's effect finds nothing to
  // send again.
  consumePendingAiPrompt()
  // Has to come before `sendPrompt`, which looks up the query to send by this flag.
  set({ includeActiveQuery: true })
  // Sent later, it could be about another query; so it waits in the input line.
  if (get().sendingTo) return setPrompt(get().prompt || pendingAiPrompt)
  await sendPrompt(pendingAiPrompt)
}
