/*
 * Holds the AI settings as the page knows them, next to what the user has typed but not saved. The
 * back end keeps the lasting copy: each change is sent there, and the config it answers with
 * replaces the one in the store. Loading, saving and choosing can overlap, so they share one
 * request counter, and an answer that a later request has overtaken is dropped. Chats read their
 * model from here through `selectActiveModel`.
 */
import { create } from 'zustand'
import { reportFailure } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import {
  AI_CLOUD_PROVIDER_IDS,
  type AiCloudProviderId,
  type AiConfig,
  type AiModelOption,
  byCloudProvider,
  byProvider,
  type ModelDiscoveryResult,
} from '@/shared/ai/aiConfig'
import { AI_PROVIDER_META, DEFAULT_OLLAMA_BASE_URL, DEFAULT_OLLAMA_MODEL } from '@/shared/ai/aiProviders'
import { countOf } from '@/shared/counts'
import { extractErrorMessage } from '@/shared/errorMessage'
import { createLatestRequest } from '@/shared/latestRequest'
import { type DraftKeys, findActiveModel, getAvailableAiModels, withDraftKeys } from './offeredModels'

interface StatusLine {
  text: string
  tone: 'plain' | 'warning' | 'error'
}

interface AiSettings {
  aiConfig: AiConfig
  /** Since the drawer opened, the settings were fetched or fetching them failed. */
  configLoaded: boolean
  configCollapsed: boolean
  /** Typed and not yet saved. */
  draftKeys: DraftKeys
  /**
   * Chats go to `aiConfig.ollamaBaseUrl`; this address replaces it when a save succeeds.
   */
  ollamaUrlDraft: string
  isLoadingModels: boolean
  statusMessage: StatusLine | null
}

export const useAiSettingsStore = create<AiSettings>(() => ({
  aiConfig: {
    provider: 'ollama',
    model: DEFAULT_OLLAMA_MODEL,
    ollamaBaseUrl: DEFAULT_OLLAMA_BASE_URL,
    configuredProviders: byCloudProvider(() => false),
    discoveredModels: byProvider(() => []),
  },
  configLoaded: false,
  configCollapsed: false,
  draftKeys: byCloudProvider(() => ''),
  ollamaUrlDraft: DEFAULT_OLLAMA_BASE_URL,
  isLoadingModels: false,
  statusMessage: null,
}))

const { getState: get, setState: set } = useAiSettingsStore

/**
 * Takes the typed keys into account as well as the stored config. With undefined as the result,
 * `sendPrompt` refuses to send.
 */
export const selectActiveModel = ({ aiConfig, draftKeys }: AiSettings): AiModelOption | undefined =>
  findActiveModel(withDraftKeys(aiConfig, draftKeys))

/** Every answer waits for a probe of Ollama, so an older one can come last. */
const configRequests = createLatestRequest()

/**
 * Beginning a request makes the earlier ones stale. If the request fails, the store stays as it is
 * and the caller gets the error.
 */
const takeConfig = async (request: Promise<AiConfig>): Promise<void> => {
  const isLatest = configRequests.begin()
  const aiConfig = await request
  if (isLatest()) set({ aiConfig })
}

const hasKeychain = () => useWorkbenchStore.getState().secretEncryptionAvailable

/** Only for an open drawer: reading keys can make the system ask for a password. Returns the clean-up. */
export const loadAiConfig = (): (() => void) => {
  let isOpen = true
  const isLatest = configRequests.begin()
  // Remembered so that an address typed while the settings load isn't overwritten by the stored
  // one.
  const urlBefore = get().ollamaUrlDraft
  const load = async () => {
    try {
      const aiConfig = await workbench.ai.getConfig()
      // A closed drawer or a newer request, such as a choice of model made meanwhile, makes this
      // answer void.
      if (!isOpen || !isLatest()) return
      // The settings fold only if the stored model itself can be used. If another has to stand in
      // for it, or there is none, they stay open for the user to see.
      set({ aiConfig, configCollapsed: findActiveModel(aiConfig)?.id === aiConfig.model })
      if (get().ollamaUrlDraft === urlBefore) set({ ollamaUrlDraft: aiConfig.ollamaBaseUrl })
    } catch (error) {
      set({ statusMessage: { text: extractErrorMessage(error), tone: 'error' }, configCollapsed: false })
    } finally {
      // Set after a failure too, or a pending question would wait forever. After closing, the
      // false set by the clean-up must stand.
      if (isOpen) set({ configLoaded: true })
    }
  }
  void load()
  return () => {
    isOpen = false
    set({ configLoaded: false })
  }
}

export const setConfigCollapsed = (configCollapsed: boolean): void => set({ configCollapsed })

export const setOllamaUrlDraft = (ollamaUrlDraft: string): void => set({ ollamaUrlDraft })

export const setDraftKey = (provider: AiCloudProviderId, key: string): void =>
  set({ draftKeys: { ...get().draftKeys, [provider]: key }, statusMessage: null })

const discoverAll = async ({
  configuredProviders,
  ollamaBaseUrl,
}: AiConfig): Promise<ModelDiscoveryResult[]> => {
  // Hosted providers without a stored key aren't asked; Ollama needs none and is always asked.
  const hosted = AI_CLOUD_PROVIDER_IDS.filter((provider) => configuredProviders[provider])
  // One provider that fails must not cost the answers of the others. It is left out of the result,
  // and the caller then keeps the models known before.
  const answers = await Promise.allSettled([
    workbench.ai.listProviderModels('ollama', ollamaBaseUrl),
    ...hosted.map((provider) => workbench.ai.listProviderModels(provider)),
  ])
  return answers.flatMap((answer) => (answer.status === 'fulfilled' ? [answer.value] : []))
}

/**
 * The first case that fits wins: keys held in memory, then a provider's warning, then no live
 * models, then success. One hosted provider with live models and a keychain gives "Saved to
 * Keychain · loaded live models from 1 provider."
 */
const describeSave = (results: ModelDiscoveryResult[], keysAreInMemory: boolean): StatusLine => {
  // A warning about Ollama is passed over, so it doesn't hide the outcome for the hosted
  // providers.
  const warning = results.find(({ provider, warning }) => provider !== 'ollama' && warning)?.warning
  const live = results.filter(({ source, models }) => source === 'live' && models.length > 0).length
  const loaded = `live models from ${countOf(live, 'provider')}.`
  if (keysAreInMemory) {
    const outcome = warning ?? (live > 0 ? `Loaded ${loaded}` : '')
    return {
      text: `No keychain is available: the key is kept until the program ends. ${outcome}`.trim(),
      tone: 'warning',
    }
  }
  if (warning) return { text: warning, tone: 'warning' }
  if (live === 0) return { text: 'Saved configuration locally.', tone: 'plain' }
  return { text: `${hasKeychain() ? 'Saved to Keychain' : 'Saved'} · loaded ${loaded}`, tone: 'plain' }
}

export const saveAndRefreshModels = async (intent: 'save' | 'refresh'): Promise<void> => {
  const { draftKeys, ollamaUrlDraft, isLoadingModels } = get()
  if (isLoadingModels) return
  set({ isLoadingModels: true, statusMessage: { text: 'Saving keys & discovering models…', tone: 'plain' } })
  try {
    // Blank fields must be skipped: saving an empty key is how `removeKey` deletes one.
    const typed = AI_CLOUD_PROVIDER_IDS.filter((provider) => draftKeys[provider].trim())
    // One after the other. The first failure ends the whole save, and the typed keys stay in their
    // fields.
    for (const provider of typed) await workbench.ai.saveApiKey(provider, draftKeys[provider].trim())
    const ollamaBaseUrl = ollamaUrlDraft.trim() || DEFAULT_OLLAMA_BASE_URL
    // Begun before the config is fetched, so that a model chosen at any time during the slow
    // discovery is noticed.
    const isChoiceUnchanged = configRequests.watch()
    const fresh = { ...(await workbench.ai.getConfig()), ollamaBaseUrl }
    const results = await discoverAll(fresh)
    // A provider that gave no answer keeps its stored models, while one that answered with an
    // empty list loses them.
    const discoveredModels = byProvider(
      (id) => results.find(({ provider }) => provider === id)?.models ?? fresh.discoveredModels[id],
    )
    // If the user chose a model meanwhile, the store has the newer choice, and `fresh` would undo
    // it.
    const { provider, model } = isChoiceUnchanged() ? fresh : get().aiConfig
    const config = { ...fresh, provider, model, discoveredModels }

    // A mere refresh, with Ollama stopped, must not turn a local chat into a hosted one.
    const mayChangeProvider = intent === 'save' || typed.length > 0
    // Counts when the chosen model can't be used. Say Ollama is chosen but has no models, and
    // OpenAI offers `live`: 'save' moves to `live`, while 'refresh' writes the old choice back
    // unchanged.
    const standIn = mayChangeProvider
      ? (getAvailableAiModels(config)[0] ?? { provider: 'ollama' as const, id: DEFAULT_OLLAMA_MODEL })
      : { provider, id: model }
    const chosen = findActiveModel(config) ?? standIn
    await takeConfig(
      workbench.ai.updateConfig({
        provider: chosen.provider,
        model: chosen.id,
        ollamaBaseUrl,
        discoveredModels,
      }),
    )

    // `fresh` was fetched after the keys were saved, so a key saved just now counts here.
    const keysAreInMemory = !hasKeychain() && Object.values(fresh.configuredProviders).includes(true)
    // Runs after `takeConfig`, so `now.aiConfig` normally has the new models. A refresh never
    // folds the settings, and a save does so only with a usable model.
    set((now) => ({
      // What was typed meanwhile has not been saved.
      draftKeys: byCloudProvider((id) => (now.draftKeys[id] === draftKeys[id] ? '' : now.draftKeys[id])),
      statusMessage: describeSave(results, keysAreInMemory),
      configCollapsed:
        now.configCollapsed || (intent === 'save' && findActiveModel(now.aiConfig) !== undefined),
    }))
  } catch (error) {
    set({ statusMessage: { text: extractErrorMessage(error) || 'Failed to refresh models.', tone: 'error' } })
  } finally {
    set({ isLoadingModels: false })
  }
}

export const removeKey = async (provider: AiCloudProviderId): Promise<void> => {
  // A key still in the field would go on counting in `selectActiveModel`.
  setDraftKey(provider, '')
  try {
    await workbench.ai.saveApiKey(provider, '')
    await takeConfig(workbench.ai.getConfig())
    const text = `Removed ${AI_PROVIDER_META[provider].shortLabel} API key${hasKeychain() ? ' from Keychain' : ''}.`
    set({ statusMessage: { text, tone: 'plain' } })
  } catch (error) {
    reportFailure(error, 'Failed to remove API key')
  }
}

/** Takes effect at once: the next question must not go to the previous provider. */
export const chooseModel = async ({ provider, id: model }: AiModelOption): Promise<void> => {
  // Set before the first await, so a question sent right after goes to the new model. If saving
  // fails, the choice still holds on this page and the message says that it wasn't stored.
  set({ aiConfig: { ...get().aiConfig, provider, model }, statusMessage: null })
  try {
    await takeConfig(workbench.ai.updateConfig({ provider, model }))
  } catch (error) {
    set({
      statusMessage: { text: `The choice could not be saved: ${extractErrorMessage(error)}`, tone: 'error' },
    })
  }
}
