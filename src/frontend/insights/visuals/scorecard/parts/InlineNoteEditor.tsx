import { Check, MessageSquare, User } from 'lucide-react'
import { type FocusEvent, type KeyboardEvent, useState } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Field } from '@/frontend/ui/Field'
import { TextArea } from '@/frontend/ui/TextArea'
import { TextField } from '@/frontend/ui/TextField'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'

export type CheckIn = Pick<ScorecardMetric, 'owner' | 'note'>

interface InlineNoteEditorProps {
  metric: CheckIn
  /** Empty fields are absent. */
  onSave: (checkIn: CheckIn) => void
  /** Called however the editing ends. Unless the focus has moved elsewhere, the caller must place it. */
  onEnd: (hasLeft: boolean) => void
}

const LABEL = 'flex items-center gap-1.5'

export const InlineNoteEditor = ({ metric, onSave, onEnd }: InlineNoteEditorProps) => {
  const [owner, setOwner] = useState(metric.owner ?? '')
  const [note, setNote] = useState(metric.note ?? '')
  const checkIn = { owner: owner.trim() || undefined, note: note.trim() || undefined }
  const isChanged = checkIn.owner !== metric.owner || checkIn.note !== metric.note

  const save = (hasLeft: boolean) => {
    onSave(checkIn)
    onEnd(hasLeft)
  }
  // A click on the metric, or another tab, closes this editor: without a save, the text would be lost.
  const saveOnLeave = ({ currentTarget, relatedTarget }: FocusEvent) => {
    if (isChanged && document.hasFocus() && !currentTarget.contains(relatedTarget)) save(true)
  }
  const saveWithInsight = ({ ctrlKey, metaKey, key }: KeyboardEvent) => {
    if (isChanged && (ctrlKey || metaKey) && key.toLowerCase() === 's') save(false)
  }
  return (
    <fieldset
      aria-label="Owner and note"
      // Takes the focus itself, so that a click between its fields doesn't count as leaving.
      tabIndex={-1}
      className="grid min-w-0 gap-2 outline-none"
      onBlur={saveOnLeave}
      onKeyDown={saveWithInsight}
    >
      <Field
        label={
          <span className={LABEL}>
            <User />
            Owner
          </span>
        }
        className="max-w-64"
      >
        <TextField autoFocus placeholder="e.g. Finance lead" value={owner} onChange={setOwner} />
      </Field>
      <Field
        label={
          <span className={LABEL}>
            <MessageSquare />
            Check-In Note
          </span>
        }
      >
        <TextArea
          rows={2}
          placeholder="Add executive context, blocker, or containment update..."
          value={note}
          onChange={setNote}
        />
      </Field>
      <div className="flex justify-end gap-1.5">
        <Button size="small" onClick={() => onEnd(false)}>
          Cancel
        </Button>
        <Button size="small" variant="primary" icon={Check} onClick={() => save(false)}>
          Save Note
        </Button>
      </div>
    </fieldset>
  )
}
