import { Trash2, TriangleAlert } from 'lucide-react'
import { useState } from 'react'
import type { DirtyTabEntry, PendingTabClosePrompt } from '@/frontend/state/workbench/tabs/tabClosePrompt'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'

/** What the dialog about unsaved work says. Tabs without any play no part in it. */
const closeQuestion = (dirtyTabs: readonly DirtyTabEntry[]) => {
  const [first, ...others] = dirtyTabs
  const hasTableEdit = dirtyTabs.some(({ kind }) => kind === 'table')
  if (first && others.length === 0) {
    return {
      title: `Save changes to "${first.title}"?`,
      description: hasTableEdit
        ? 'This table has unsaved inline cell edits. Review and apply your changes or disregard them before closing.'
        : 'Your unsaved changes will be lost if you close this tab without saving.',
      save: hasTableEdit ? 'Review & Save Edits' : 'Save & Close',
    }
  }
  return {
    title: `Save changes to ${dirtyTabs.length} tabs?`,
    description: hasTableEdit
      ? 'These tabs have unsaved changes (including staged table edits). Save your work or disregard changes to close them.'
      : 'Your unsaved changes in these tabs will be lost if you close them without saving.',
    save: 'Save All & Close',
  }
}

const Question = ({ dirtyTabs }: PendingTabClosePrompt) => {
  const [saving, setSaving] = useState(false)
  const stay = useWorkbenchStore((state) => state.dismissPendingTabClose)
  const discard = useWorkbenchStore((state) => state.confirmDiscardAndCloseTabs)
  const save = useWorkbenchStore((state) => state.confirmSaveAndCloseTabs)
  const { title, description, save: saveLabel } = closeQuestion(dirtyTabs)
  return (
    <Dialog
      icon={TriangleAlert}
      tone="amber"
      title={title}
      description={description}
      busy={saving}
      closeLabel="Cancel"
      footer={
        <Button variant="discard" icon={Trash2} disabled={saving} onClick={discard}>
          Disregard Changes
        </Button>
      }
      submit={{
        label: saving ? 'Saving…' : saveLabel,
        run: async () => {
          setSaving(true)
          await save().finally(() => setSaving(false))
        },
      }}
      onClose={stay}
    >
      {dirtyTabs.length > 1 && (
        <ul className="max-h-36 overflow-y-auto rounded-lg border border-line bg-subtle py-1">
          {dirtyTabs.map(({ id, title, kind }) => (
            <li key={id} className="flex h-7 items-center gap-3 px-2.5">
              <Truncate className="flex-1">{title}</Truncate>
              <Tag tone="amber">{kind}</Tag>
            </li>
          ))}
        </ul>
      )}
    </Dialog>
  )
}

/** Asks about unsaved work before tabs close or a connection is left. */
export const UnsavedTabCloseModal = () => {
  const prompt = useWorkbenchStore((state) => state.pendingTabClosePrompt)
  return prompt && <Question {...prompt} />
}
