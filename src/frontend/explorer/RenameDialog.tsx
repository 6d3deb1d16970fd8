/*
 * Asks for a new name for a saved query, an insight or a worksheet and passes it to the action for
 * that kind. The draft supplies the kind, the id and the old name, which is the starting text.
 * Surrounding spaces are cut, and a blank name can't be submitted.
 */
import { useState } from 'react'
import { renameInsight } from '@/frontend/state/items/insightActions'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { TextField } from '@/frontend/ui/TextField'
import type { RenameDraft } from './explorerStore'

const titles = {
  savedQuery: 'Rename Saved Query',
  insight: 'Rename Insight',
  worksheet: 'Rename Worksheet',
}

const rename = ({ kind, id, name }: RenameDraft) => {
  const { renameSavedQuery, renameSavedWorksheet } = useWorkbenchStore.getState()
  // Keyed by kind like `titles`, so a new kind needs an entry in both.
  const ways = { savedQuery: renameSavedQuery, insight: renameInsight, worksheet: renameSavedWorksheet }
  void ways[kind](id, name)
}

export const RenameDialog = ({ draft, onClose }: { draft: RenameDraft; onClose: () => void }) => {
  const [typed, setTyped] = useState(draft.name)
  const name = typed.trim()
  const submit = () => {
    // Closing first is fine because the draft and the name are already held by this closure.
    onClose()
    rename({ ...draft, name })
  }
  return (
    <Dialog
      size="sm"
      title={titles[draft.kind]}
      submit={{ label: 'Rename', disabled: !name, run: submit }}
      onClose={onClose}
    >
      <TextField
        aria-label="Name"
        value={typed}
        onChange={setTyped}
        onFocus={(event) => event.currentTarget.select()}
      />
    </Dialog>
  )
}
