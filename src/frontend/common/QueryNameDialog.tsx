/*
 * Holds the name being typed and hands it to the caller, trimmed, on saving. Title, description
 * and `onClose` pass straight through to the dialog.
 */
import { useState } from 'react'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { TextField } from '@/frontend/ui/TextField'
import { withoutSqlSuffix } from '@/shared/queries/withoutSqlSuffix'

interface QueryNameDialogProps {
  title: string
  description: string
  placeholder: string
  /** Proposed as the name. */
  queryTitle: string
  onSave: (name: string) => void
  onClose: () => void
}

/** Asks what a query is called when it is first saved. */
export const QueryNameDialog = ({ placeholder, queryTitle, onSave, ...dialog }: QueryNameDialogProps) => {
  // Only the first render reads `queryTitle`; a later change of it doesn't overwrite what the user
  // has typed.
  const [name, setName] = useState(() => withoutSqlSuffix(queryTitle))
  // `onSave` comes first; if it throws, the dialog stays open.
  const save = () => {
    onSave(name.trim())
    dialog.onClose()
  }
  return (
    <Dialog size="sm" submit={{ label: 'Save Query', disabled: !name.trim(), run: save }} {...dialog}>
      <TextField aria-label="Name of the query" placeholder={placeholder} value={name} onChange={setName} />
    </Dialog>
  )
}
