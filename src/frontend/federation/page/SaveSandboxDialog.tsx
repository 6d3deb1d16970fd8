/*
 * Asks for a name and a description and saves the current sandbox through the federation store.
 * Most of the store is read once, when the dialog opens, to fill in the fields; only the saving
 * flag and the error are followed live. A successful save closes the dialog and shows a toast, a
 * failed one leaves it open with the input intact.
 */
import { Save } from 'lucide-react'
import { useState } from 'react'
import { useFederationStore } from '@/frontend/federation/federationStore'
import { showToast } from '@/frontend/shell/toasts'
import { Callout } from '@/frontend/ui/Callout'
import { Field } from '@/frontend/ui/Field'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { TextField } from '@/frontend/ui/TextField'
import { countOf } from '@/shared/counts'

export const SaveSandboxDialog = ({ onClose }: { onClose: () => void }) => {
  const isSaving = useFederationStore((state) => state.savingSandbox)
  const error = useFederationStore((state) => state.error)
  // `getState` is passed, not called, so React runs it for the first render alone. The title and
  // the source count therefore stay put even if the store changes during the save.
  const [{ savedSandboxes, activeSavedSandboxId, sessionName, sources, saveCurrentSandbox }] = useState(
    useFederationStore.getState,
  )
  const activeSavedRecord = savedSandboxes.find(({ id }) => id === activeSavedSandboxId)
  // A saved record's name comes first, then the session's name, then the default. These are only
  // starting values, and typing doesn't touch the store.
  const [name, setName] = useState(activeSavedRecord?.name ?? sessionName ?? 'My Cross-Source Sandbox')
  const [description, setDescription] = useState(activeSavedRecord?.description ?? '')

  const handleConfirmSaveSandbox = async () => {
    const saved = await saveCurrentSandbox(name, description)
    // Nothing is reported here on failure, since the store's `error` is shown below the fields.
    if (!saved) return
    onClose()
    showToast(
      `Saved sandbox "${saved.name}" (${countOf(saved.sources.length, 'source')}) — reusable anytime!`,
      'success',
    )
  }

  return (
    <Dialog
      icon={Save}
      title={activeSavedSandboxId ? 'Update Saved Sandbox' : 'Save Cross-Source Sandbox'}
      description={`Saves the recipe (${countOf(sources.length, 'staged source')}) locally so you can reopen it from the Home sidebar or Connection Switcher anytime. Zero row data is stored on disk.`}
      closeLabel="Close save sandbox dialog"
      busy={isSaving}
      onClose={onClose}
      submit={{
        label: isSaving ? 'Saving…' : 'Save Sandbox',
        icon: Save,
        disabled: !name.trim(),
        run: () => void handleConfirmSaveSandbox(),
      }}
    >
      <div className="flex flex-col gap-3">
        <Field label="Sandbox Name">
          <TextField
            placeholder="e.g. ZozorUD vs Q4 Targets"
            maxLength={120}
            value={name}
            onChange={setName}
          />
        </Field>
        <Field label="Description (optional)">
          <TextField
            placeholder="Joins orders with quarterly revenue targets"
            maxLength={280}
            value={description}
            onChange={setDescription}
          />
        </Field>
        {error && <Callout kind="error">{error}</Callout>}
      </div>
    </Dialog>
  )
}
