/*
 * Lets the user enter provider keys and an Ollama address, and choose the model that answers.
 * Drafts, stored settings and the status message live in the AI settings store, and the rows read
 * and write them there, so folding the section loses nothing that was typed. Typed keys count as
 * configured when models are listed, which makes a provider's models selectable before its key is
 * saved. Saving, by button or by Enter, goes through one function that also looks after the focus.
 */
import { ChevronRight, KeyRound, RefreshCw, Trash2 } from 'lucide-react'
import { type KeyboardEvent, useRef, useState } from 'react'
import { useShallow } from 'zustand/react/shallow'
import {
  chooseModel,
  removeKey,
  saveAndRefreshModels,
  selectActiveModel,
  setConfigCollapsed,
  setDraftKey,
  setOllamaUrlDraft,
  useAiSettingsStore,
} from '@/frontend/ai/aiSettingsStore'
import {
  describeModel,
  findActiveModel,
  getAvailableAiModels,
  getProviderModels,
  withDraftKeys,
} from '@/frontend/ai/offeredModels'
import { useHasKeychain } from '@/frontend/state/useHasKeychain'
import { Button } from '@/frontend/ui/Button'
import { bringIntoView } from '@/frontend/ui/bringIntoView'
import { cx } from '@/frontend/ui/cx'
import { Field } from '@/frontend/ui/Field'
import { IconButton } from '@/frontend/ui/IconButton'
import { Select } from '@/frontend/ui/overlay/Select'
import { PasswordField } from '@/frontend/ui/PasswordField'
import { Spinner } from '@/frontend/ui/Spinner'
import { TextField } from '@/frontend/ui/TextField'
import { Truncate } from '@/frontend/ui/Truncate'
import {
  AI_CLOUD_PROVIDER_IDS,
  AI_PROVIDER_IDS,
  type AiCloudProviderId,
  type AiModelOption,
  isValidCloudAiProviderId,
} from '@/shared/ai/aiConfig'
import { AI_PROVIDER_META } from '@/shared/ai/aiProviders'
import { focusPrompt } from './PromptBox'

/**
 * Waits for the save to end, then one more frame for the fold to be drawn. The prompt is focused
 * only if the focus has fallen back to the body, so someone who is already typing elsewhere isn't
 * interrupted.
 */
const save = async () => {
  await saveAndRefreshModels('save')
  // Folding takes away whatever had the focus.
  requestAnimationFrame(() => document.activeElement === document.body && focusPrompt())
}

/**
 * Shared by the key field and the Ollama field, so that Enter in either does the same as the save
 * button.
 */
const saveOnEnter = ({ key }: KeyboardEvent) => {
  if (key === 'Enter') void save()
}

/** One provider's key at a time: all of them would take the conversation's room. */
const KeyRow = () => {
  const { aiConfig, draftKeys } = useAiSettingsStore()
  const active = useAiSettingsStore((state) => selectActiveModel(state)?.provider)
  // Starts at the active model's provider if that is a cloud one, otherwise at the first cloud
  // provider. The row is mounted only once the settings are loaded, so this initial value is read
  // from the stored ones. Choosing another model later doesn't move the row, but unfolding the
  // section again starts it afresh.
  const [provider, setProvider] = useState<AiCloudProviderId>(
    active && isValidCloudAiProviderId(active) ? active : AI_CLOUD_PROVIDER_IDS[0],
  )
  const keptIn = useHasKeychain() ? 'saved in Keychain' : 'kept in memory'
  // A stored key wins over a typed one: a provider with both still reads "Configured". A draft of
  // nothing but spaces counts as "Not set".
  const describe = (id: AiCloudProviderId) =>
    aiConfig.configuredProviders[id] ? 'Configured' : draftKeys[id].trim() ? 'Unsaved' : 'Not set'
  const { label, placeholder } = AI_PROVIDER_META[provider]
  const isStored = aiConfig.configuredProviders[provider]
  const state = describe(provider)
  const row = useRef<HTMLDivElement>(null)
  return (
    <div>
      <div className="mb-1 flex justify-between">
        <span className="font-medium text-secondary text-sm">API key</span>
        <span className={cx('text-xs', state === 'Not set' ? 'text-muted' : 'text-mint-fg')}>{state}</span>
      </div>
      <div ref={row} className="flex items-center gap-1">
        <Select
          label="Provider"
          className="w-29 shrink-0"
          options={AI_CLOUD_PROVIDER_IDS.map((id) => ({
            value: id,
            label: AI_PROVIDER_META[id].shortLabel,
            description: describe(id),
          }))}
          value={provider}
          onChange={setProvider}
        />
        <PasswordField
          aria-label={`${label} key`}
          className="flex-1"
          secret={{ noun: 'key', name: `${label} key` }}
          placeholder={isStored ? `•••••••• (${keptIn})` : placeholder}
          value={draftKeys[provider]}
          onChange={(key) => setDraftKey(provider, key)}
          onKeyDown={saveOnEnter}
        />
        {isStored && (
          <IconButton
            icon={Trash2}
            size="small"
            label={`Remove ${label} key`}
            tooltip="Remove saved key"
            onClick={() => {
              // The remove button disappears as soon as the key is no longer stored, so the focus
              // goes to the row's input beforehand instead of getting lost.
              row.current?.querySelector('input')?.focus()
              void removeKey(provider)
            }}
          />
        )}
      </div>
    </div>
  )
}

const OllamaRow = () => {
  const url = useAiSettingsStore((state) => state.ollamaUrlDraft)
  // Counts the models discovered so far. At zero the field says "Optional" instead of "0 local".
  const count = useAiSettingsStore((state) => state.aiConfig.discoveredModels.ollama.length)
  return (
    <Field
      label="Local Ollama (No key needed)"
      aside={count > 0 ? `${count} local` : 'Optional'}
      className="mt-1"
    >
      <TextField
        placeholder={AI_PROVIDER_META.ollama.placeholder}
        value={url}
        onChange={setOllamaUrlDraft}
        onKeyDown={saveOnEnter}
      />
    </Field>
  )
}

/**
 * Joins provider and id, because an id alone needn't be unique across providers: model "m" of
 * Ollama becomes "ollama::m". The string is never split again, so an id may itself contain colons.
 */
const encodeModelSelectValue = ({ provider, id }: AiModelOption) => `${provider}::${id}`

const ModelChoice = () => {
  const { aiConfig, draftKeys, isLoadingModels } = useAiSettingsStore()
  // A copy of the settings in which typed keys count as configured. The store's own settings stay
  // untouched, so other readers still see what is really stored.
  const config = withDraftKeys(aiConfig, draftKeys)
  const models = getAvailableAiModels(config)
  // Falls back to the first model of the chosen provider if the configured one isn't offered. It
  // is undefined when that provider offers nothing, and then the placeholder shows even if other
  // providers have models.
  const active = findActiveModel(config)
  // Follows the order of the provider ids. Providers without models are dropped only where the
  // groups are handed to the select, so no empty heading appears there.
  const groups = AI_PROVIDER_IDS.map((provider) => ({
    label: AI_PROVIDER_META[provider].label,
    options: getProviderModels(config, provider).map((model) => ({
      value: encodeModelSelectValue(model),
      label: model.name,
    })),
  }))
  return (
    <div>
      <div className="-mr-1 mb-0.5 flex items-center justify-between">
        <span className="font-medium text-secondary text-sm">Available model</span>
        <Button
          size="small"
          variant="muted"
          icon={RefreshCw}
          busy={isLoadingModels}
          onClick={() => void saveAndRefreshModels('refresh')}
        >
          Refresh models
        </Button>
      </div>
      <Select
        label="Available model"
        className="w-full"
        options={groups.filter(({ options }) => options.length > 0)}
        value={active && encodeModelSelectValue(active)}
        placeholder={
          models.length > 0 ? 'Choose a model…' : 'Enter an API key or run Ollama to select a model'
        }
        disabled={models.length === 0}
        onChange={(value) => {
          // Finds the model by encoding each one again and comparing. A value that matches none of
          // the current models changes nothing.
          const chosen = models.find((model) => encodeModelSelectValue(model) === value)
          if (chosen) void chooseModel(chosen)
        }}
      />
    </div>
  )
}

/**
 * The keys are the tones a status message can have, so a new tone needs an entry here.
 */
const statusLooks = { plain: 'text-secondary', warning: 'text-amber-fg', error: 'text-rose-fg' }

/**
 * What is drawn hangs on two flags. With configCollapsed false but configLoaded still false, the
 * section counts as folded and shows a spinner in place of the arrow. Once loaded it opens,
 * without another click. When folded, the heading names the active model, if there is one. A plain
 * message is hidden then, while a warning or an error still shows.
 */
export const ModelSettings = () => {
  const { configCollapsed, configLoaded, isLoadingModels, statusMessage } = useAiSettingsStore()
  // The comparison is shallow, so a newly built model object with equal fields causes no extra
  // render.
  const model = useAiSettingsStore(useShallow(selectActiveModel))
  // Folded until the stored settings are loaded: before that it would show wrong ones.
  const isFolded = configCollapsed || !configLoaded
  // A save folds the section; what went wrong in it must stay in sight.
  const status = isFolded && statusMessage?.tone === 'plain' ? null : statusMessage
  return (
    <section aria-label="API Keys & Model" className="border-line border-t px-3">
      <div className="flex h-9 items-center gap-2">
        <button
          type="button"
          aria-expanded={!isFolded}
          onClick={() => setConfigCollapsed(!configCollapsed)}
          className="flex h-7 min-w-0 flex-1 items-center gap-1.5 rounded-md text-left font-semibold text-sm transition-colors hover:text-accent"
        >
          {configLoaded ? (
            <ChevronRight className={cx('text-muted transition-transform', !isFolded && 'rotate-90')} />
          ) : (
            <Spinner />
          )}
          <KeyRound className="text-muted" />
          <Truncate>{isFolded && model ? describeModel(model) : 'API Keys & Model'}</Truncate>
        </button>
        {!isFolded && (
          <Button size="small" variant="primary" aria-disabled={isLoadingModels} onClick={() => void save()}>
            {isLoadingModels ? 'Saving…' : 'Save keys'}
          </Button>
        )}
      </div>
      {!isFolded && (
        // In a low window the section scrolls.
        <div ref={bringIntoView} className="flex flex-col gap-1 pb-2.5">
          <KeyRow />
          <OllamaRow />
          <ModelChoice />
        </div>
      )}
      {status && (
        <p
          key={status.text}
          ref={bringIntoView}
          role={status.tone === 'error' ? 'alert' : 'status'}
          className={cx('-mt-1 select-text pb-2 text-xs [overflow-wrap:anywhere]', statusLooks[status.tone])}
        >
          {status.text}
        </p>
      )}
    </section>
  )
}
