/*
 * Supplies the layout pieces and pickers from which the drawer's form is put together. The pickers
 * hold no value of their own: `value` comes in, `onChange` goes out, and the owner of the form
 * decides what happens between. `ColumnNameField` is the one part that reads the editor, to find
 * out which columns it can offer. `Fold` is the one part with state, and that is just whether it
 * is open.
 */
import { ChevronRight } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { cx } from '@/frontend/ui/cx'
import type { Option } from '@/frontend/ui/option'
import { Combobox } from '@/frontend/ui/overlay/Combobox'
import { Select } from '@/frontend/ui/overlay/Select'
import { TextField } from '@/frontend/ui/TextField'
import {
  COMPARISON_PRESETS,
  type ComparisonPreset,
  PERIOD_TEXTS,
} from '@/shared/insights/scorecard/scorecardPeriod'
import { listSourceColumns } from './metricForm'
import type { MetricEditor } from './useMetricEditor'

export interface EditorProps {
  editor: MetricEditor
}

export const PERIOD_PRESETS: Option<ComparisonPreset>[] = COMPARISON_PRESETS.map((value) => ({
  value,
  label: PERIOD_TEXTS[value].label,
}))

export const Step = ({ number, title, children }: { number: number; title: string; children: ReactNode }) => (
  <section aria-label={title} className="flex flex-col gap-3 border-line not-first:border-t not-first:pt-4">
    <h3 className="flex items-center gap-2 font-semibold text-strong">
      <span className="grid size-5 place-items-center rounded-full bg-accent text-accent-fg text-xs">
        {number}
      </span>
      {title}
    </h3>
    {children}
  </section>
)

/** A frame in two columns for the controls of the chosen kind. */
export const Panel = ({ children }: { children: ReactNode }) => (
  <div className="grid grid-cols-2 gap-x-2 gap-y-2.5 rounded-xl border border-line bg-subtle p-3">
    {children}
  </div>
)

/**
 * Spans both columns when it stands inside a `Panel`.
 */
export const Note = ({ children }: { children: ReactNode }) => (
  <p className="col-span-full text-pretty text-muted text-sm">{children}</p>
)

interface FoldProps {
  title: string
  /** Describes the settings inside. */
  summary: string
  /**
   * Read on the first render alone, as the initial state. A later change of this prop neither
   * opens nor closes the fold.
   */
  startsOpen: boolean
  /**
   * Hides by the HTML attribute, so the fold stays mounted and remembers whether it was open.
   */
  hidden?: boolean
  children: ReactNode
}

/**
 * Children are unmounted while the fold is closed. State that a child keeps for itself is lost
 * then, so lasting values belong in the form.
 */
export const Fold = ({ title, summary, startsOpen, hidden, children }: FoldProps) => {
  const [isOpen, setIsOpen] = useState(startsOpen)
  return (
    <div hidden={hidden}>
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
        className="flex h-6 w-full items-center gap-1 rounded-md text-secondary text-sm transition-colors hover:text-strong"
      >
        <ChevronRight className={cx('size-3.5 transition-transform', isOpen && 'rotate-90')} />
        <span className="truncate">
          <span className="font-medium">{title}</span> <span className="text-muted">({summary})</span>
        </span>
      </button>
      {isOpen && <div className="mt-1.5 flex flex-col gap-2.5 pl-4.5">{children}</div>}
    </div>
  )
}

interface PickerProps {
  /** Needed unless a `Field` around the control has a label. */
  label?: string
  value: string
  onChange: (value: string) => void
}

interface ItemPickerProps extends PickerProps {
  /**
   * An item with an empty id would clash with the empty choice, whose value is ''.
   */
  items: readonly { id: string; name: string }[]
  /** The label of the empty choice. */
  none: string
  disabled?: boolean
}

/** Picks one of the items by its id. */
export const ItemPicker = ({ items, none, ...picker }: ItemPickerProps) => (
  <Select
    options={[{ value: '', label: none }, ...items.map(({ id, name }) => ({ value: id, label: name }))]}
    placeholder={none}
    {...picker}
  />
)

/** Takes any name, and offers the columns of the actual's source. */
export const ColumnNameField = ({
  editor: { form, context },
  label,
  ...field
}: EditorProps & PickerProps & { placeholder: string }) => {
  // Worked out anew on each render, so another source brings other columns. With no column to
  // offer, a plain text field takes the name instead.
  const options = listSourceColumns(form, context).map((name) => ({ value: name, label: name }))
  return options.length > 0 ? (
    <Combobox free label={label} options={options} {...field} />
  ) : (
    <TextField aria-label={label} {...field} />
  )
}
