/*
 * Supplies the parts that style settings are built from: a switch row, two kinds of choice row and
 * a framed group. A choice row takes pairs of value and label, which toOptions turns into options
 * for its control. The value comes from the caller, and a change is handed back without being kept
 * here.
 */
import type { ReactNode } from 'react'
import { Field } from '@/frontend/ui/Field'
import { Select } from '@/frontend/ui/overlay/Select'
import type { SelectOption } from '@/frontend/ui/overlay/selectOption'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { Switch } from '@/frontend/ui/Switch'
import type { Density } from '@/shared/insights/density'

interface ToggleRowProps {
  label: string
  hint?: string
  value: boolean
  onChange: (isOn: boolean) => void
}

export const ToggleRow = ({ label, hint, value, onChange }: ToggleRowProps) => (
  <Field inline label={label} hint={hint}>
    <Switch checked={value} onChange={onChange} />
  </Field>
)

/** A value with its label, in the order in which they are offered. */
export type Choices<Value extends string> = readonly (readonly [value: Value, label: string])[]

export const DENSITIES: Choices<Density> = [
  ['comfortable', 'Comfortable'],
  ['compact', 'Compact'],
]

interface ChoiceRowProps<Value extends string> {
  label: string
  choices: Choices<Value>
  /**
   * NoInfer leaves choices as the only source of the Value type. A value that is not among them is
   * then a compile error and doesn't widen the type.
   */
  value: NoInfer<Value>
  onChange: (value: NoInfer<Value>) => void
}

/**
 * The pair ['compact', 'Compact'] becomes { value: 'compact', label: 'Compact' }, and the order
 * stays the same.
 */
const toOptions = <Value extends string>(choices: Choices<Value>): SelectOption<Value>[] =>
  choices.map(([value, label]) => ({ value, label }))

/**
 * The const parameter keeps values written inline, such as 'y_desc', as literal types. What is
 * left in rest is the value and onChange, which go to the control unchanged.
 */
export const SelectRow = <const Value extends string>({ label, choices, ...rest }: ChoiceRowProps<Value>) => (
  <Field label={label} className="py-1.5">
    <Select size="small" options={toOptions(choices)} {...rest} />
  </Field>
)

/**
 * Takes the same props as SelectRow, so a setting can switch between the two without other
 * changes.
 */
export const SegmentedRow = <const Value extends string>({
  label,
  choices,
  ...rest
}: ChoiceRowProps<Value>) => (
  <Field label={label} className="py-1.5">
    <SegmentedControl fills size="small" options={toOptions(choices)} {...rest} />
  </Field>
)

interface StyleGroupProps {
  title: string
  /** At the end of the heading. */
  action?: ReactNode
  children: ReactNode
}

/** Settings that belong together, in a frame. */
export const StyleGroup = ({ title, action, children }: StyleGroupProps) => (
  <section
    aria-label={title}
    className="my-1.5 rounded-lg border border-line bg-surface px-2.5 py-1 @max-4xl:-mx-1.5 @max-4xl:px-1.25"
  >
    <header className="-mr-1 flex h-6 items-center justify-between">
      <h4 className="font-semibold text-2xs text-muted uppercase tracking-[0.06em]">{title}</h4>
      {action}
    </header>
    {children}
  </section>
)
