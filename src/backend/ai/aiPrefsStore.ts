/*
 * Keeps the assistant's preferences in a JSON file. Reading the file and applying a patch both go
 * through `overlay`, which checks one field at a time against a base: the defaults for a file, the
 * current preferences for a patch. One bad field therefore costs only itself.
 */
import { JsonFile } from '@/backend/stores/jsonFile'
import { AI_PROVIDER_IDS, type AiConfig, type AiConfigPatch, byProvider } from '@/shared/ai/aiConfig'
import { DEFAULT_OLLAMA_BASE_URL } from '@/shared/ai/aiProviders'
import { isRecord } from '@/shared/isRecord'
import { oneOf, trimmed } from '@/shared/storedValues'
import { dedupeModels, MAX_MODEL_TEXT_LENGTH, readNamed } from './modelLists'

type PersistedAiPrefs = Omit<AiConfig, 'configuredProviders'>

const defaultPrefs = (): PersistedAiPrefs => ({
  provider: 'ollama',
  model: '',
  ollamaBaseUrl: DEFAULT_OLLAMA_BASE_URL,
  discoveredModels: byProvider(() => []),
})

/** Copies the valid fields of a file or a patch, and nothing else. */
const overlay = (prefs: PersistedAiPrefs, fields: unknown): PersistedAiPrefs => {
  if (!isRecord(fields)) return prefs
  const { provider, model, ollamaBaseUrl, discoveredModels } = fields
  // A blank model is accepted and clears the choice, while a blank base URL keeps the former one.
  return {
    provider: oneOf(AI_PROVIDER_IDS, provider, prefs.provider),
    model: typeof model === 'string' ? model.trim().slice(0, MAX_MODEL_TEXT_LENGTH) : prefs.model,
    ollamaBaseUrl: trimmed(ollamaBaseUrl) || prefs.ollamaBaseUrl,
    discoveredModels: byProvider((owner) => {
      // A provider without an array keeps its list, but an empty array clears it. So `{ anthropic:
      // [] }` empties Anthropic's list and touches no other.
      const list = isRecord(discoveredModels) && discoveredModels[owner]
      if (!Array.isArray(list)) return prefs.discoveredModels[owner]
      return dedupeModels(
        owner,
        list.filter(isRecord).map(({ id, name }) => readNamed(id, name)),
      )
    }),
  }
}

/** All that the assistant remembers, but for the keys. */
export class AiPrefsStore {
  private readonly file = new JsonFile<PersistedAiPrefs>('ai-config.json', {
    empty: defaultPrefs,
    // Fields that the file lacks or holds in a wrong form take their default value.
    parse: (json) => (isRecord(json) ? overlay(defaultPrefs(), json) : null),
  })

  read(): PersistedAiPrefs {
    return this.file.read()
  }

  update(patch: AiConfigPatch): void {
    this.file.update((prefs) => overlay(prefs, patch))
  }
}
