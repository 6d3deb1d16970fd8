/*
 * Renders the third step of the metric form: the perspective a metric belongs to, its weight, its
 * owner, a note and what a drilldown leads to. The form lives in the editor that comes in as a
 * prop; controls read it through form or bind and write it through bind or change. Local state
 * holds just a perspective that is still being typed, and once it is added the form receives its
 * id. The chosen drill kind decides which follow-up control appears below the chips.
 */
import {
  Bookmark,
  CalendarDays,
  ChartColumn,
  FileSpreadsheet,
  GitFork,
  Plus,
  Sparkles,
  X,
} from 'lucide-react'
import { type KeyboardEvent, useRef, useState } from 'react'
import { Button } from '@/frontend/ui/Button'
import { ChoiceChips } from '@/frontend/ui/ChoiceChips'
import { Field } from '@/frontend/ui/Field'
import { NumberField } from '@/frontend/ui/NumberField'
import type { Option } from '@/frontend/ui/option'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { TextArea } from '@/frontend/ui/TextArea'
import { TextField } from '@/frontend/ui/TextField'
import { type EditorProps, ItemPicker, Step } from './formParts'
import type { MetricForm } from './metricForm'
import { addPerspective } from './scorecardEdits'

/**
 * The position in the array is the weight, so the order of the labels carries meaning: '2× High'
 * sits at index 2 and gets the value '2', which ContextStep turns back into the number 2.
 * Inserting or moving a label would change the stored weights.
 */
const WEIGHT_OPTIONS = ['0× Info', '1× Normal', '2× High', '3× Critical'].map((label, weight) => ({
  value: String(weight),
  label,
}))

/**
 * 'default' has no case in DrillField, so choosing it shows no further control.
 */
const DRILL_KINDS: Option<MetricForm['drillKind']>[] = [
  { value: 'decomp', label: 'Auto Decomp', icon: GitFork },
  { value: 'insight', label: 'Saved Insight', icon: ChartColumn },
  { value: 'saved_query', label: 'Saved Query', icon: Bookmark },
  { value: 'worksheet', label: 'Worksheet', icon: FileSpreadsheet },
  { value: 'calendar', label: 'Calendar', icon: CalendarDays },
  { value: 'default', label: 'Default Auto', icon: Sparkles },
]

export const ContextStep = ({ editor }: EditorProps) => {
  const { form, bind, change } = editor
  return (
    <Step number={3} title="Organization, Context & Drilldown">
      <PerspectiveField editor={editor} />
      <Field label="Health Score Weight">
        <SegmentedControl
          fills
          options={WEIGHT_OPTIONS}
          value={String(form.weight)}
          onChange={(weight) => change({ weight: Number(weight) })}
        />
      </Field>
      <Field label="Accountable Owner">
        <TextField placeholder="e.g. Operations Team" {...bind('owner')} />
      </Field>
      <Field label="Check-In Note / Executive Commentary">
        <TextArea rows={2} placeholder="Context, root-cause update, or action plan…" {...bind('note')} />
      </Field>
      <Field label="Explain Why Drilldown Link">
        <ChoiceChips columns={3} options={DRILL_KINDS} {...bind('drillKind')} />
      </Field>
      <DrillField editor={editor} />
    </Step>
  )
}

/**
 * Shows either the picker of existing perspectives or the fields for a new one. The draft lives
 * here rather than in the form, so 'Cancel New' leaves the metric's perspective as it was.
 * Cancelling just hides the fields: a typed name is still there when they are opened again.
 */
const PerspectiveField = ({ editor: { context, bind, change } }: EditorProps) => {
  const [addingPerspective, setAddingPerspective] = useState(false)
  const [name, setName] = useState('')
  // Null stands for an emptied weight field and is handed to addPerspective as it is.
  const [weight, setWeight] = useState<number | null>(1)
  const toggle = useRef<HTMLButtonElement>(null)

  const handleCreatePerspectiveInline = () => {
    // The Add button is disabled for a blank name, but Enter gets here without the button, so the
    // check is needed twice.
    if (!name.trim()) return
    // addPerspective runs right away, not when the metric is saved. The id it returns goes
    // straight into the form, so the new perspective is already selected when the picker comes
    // back.
    change({ perspectiveId: addPerspective(name, weight) })
    setName('')
    setWeight(1)
    setAddingPerspective(false)
    // The focused input or Add button disappears together with the fieldset. The toggle stays
    // mounted, so moving focus there keeps keyboard users in place.
    toggle.current?.focus()
  }
  const addOnEnter = (event: KeyboardEvent) => {
    // An Enter that confirms an IME composition must not submit a half-typed name, and one on the
    // Add button is left to the button's own click.
    if (event.key !== 'Enter' || event.nativeEvent.isComposing || !(event.target instanceof HTMLInputElement))
      return
    // Otherwise Enter would save the metric.
    event.preventDefault()
    // For a blank name this does nothing, but the default is already prevented, so Enter neither
    // adds a perspective nor saves the metric.
    handleCreatePerspectiveInline()
  }
  return (
    <div className="flex flex-col">
      <div className="-mt-1 mb-0.5 flex items-center justify-between font-medium text-secondary text-sm">
        Perspective / Pillar
        <Button
          ref={toggle}
          variant="muted"
          size="small"
          icon={addingPerspective ? X : Plus}
          onClick={() => setAddingPerspective(!addingPerspective)}
        >
          {addingPerspective ? 'Cancel New' : 'New Perspective'}
        </Button>
      </div>
      {addingPerspective ? (
        <fieldset className="flex min-w-0 gap-2" onKeyDown={addOnEnter}>
          <TextField
            autoFocus
            aria-label="Perspective name"
            className="flex-1"
            placeholder="e.g. Financial, Customer, Operations"
            value={name}
            onChange={setName}
          />
          <NumberField
            optional
            aria-label="Perspective weight"
            title="Perspective weight"
            className="w-18"
            step={0.5}
            value={weight}
            onChange={setWeight}
          />
          <Button variant="primary" disabled={!name.trim()} onClick={handleCreatePerspectiveInline}>
            Add
          </Button>
        </fieldset>
      ) : (
        <ItemPicker
          label="Perspective / Pillar"
          none="General (Ungrouped)"
          items={(context.config.perspectives ?? []).map(({ id, name, weight }) => ({
            id,
            name: `${name} (Weight ${weight}×)`,
          }))}
          {...bind('perspectiveId')}
        />
      )}
    </div>
  )
}

/**
 * Each case binds a form member of its own, so a column typed for 'decomp' is not overwritten by
 * one typed for 'calendar'. Kinds without a case return undefined, which React renders as nothing.
 */
const DrillField = ({ editor: { form, context, bind } }: EditorProps) => {
  switch (form.drillKind) {
    case 'decomp':
      return (
        <TextField
          aria-label="Explain By column"
          placeholder="Optional preferred Explain By column (e.g. Region, Plant)"
          {...bind('drillExplainByField')}
        />
      )
    case 'calendar':
      return (
        <TextField
          aria-label="Calendar date column"
          placeholder="Optional Date column for Activity Calendar (e.g. OrderDate)"
          {...bind('drillDateField')}
        />
      )
    case 'insight':
      return (
        <ItemPicker
          label="Linked insight"
          none="Select Saved Insight (Decomp / Calendar / Chart)…"
          items={context.savedInsights.map(({ id, name, visualType }) => ({
            id,
            name: `${name} (${visualType})`,
          }))}
          {...bind('drillInsightId')}
        />
      )
    case 'saved_query':
      return (
        <ItemPicker
          label="Linked saved query"
          none="Select Saved Query…"
          items={context.savedQueries}
          {...bind('drillSavedQueryId')}
        />
      )
    case 'worksheet':
      return (
        <ItemPicker
          label="Linked worksheet"
          none="Select Formula Worksheet…"
          items={context.worksheets}
          {...bind('drillWorksheetId')}
        />
      )
  }
}
