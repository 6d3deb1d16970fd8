/*
 * Draws the rows that edit the order of the categories and the number format. Each reads one
 * dropdown value from the encoding and sends a pick back as a patch of it, without state of its
 * own. The order goes through the categorySort helpers, which carry a top count along.
 */
import type { StyleProps } from '@/frontend/insights/visuals/visual'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import { readSortChoice, withSortChoice } from './categorySort'
import { type Choices, SelectRow } from './StyleRows'

/**
 * Apart from default, a choice is the target and the direction joined by an underscore, the form
 * that readSortChoice gives.
 */
export const SortOrderRow = ({ settings: { encoding }, onChange }: StyleProps) => (
  <SelectRow
    label="Sort Order"
    choices={[
      ['default', 'Auto'],
      ['y_desc', 'Value (High → Low)'],
      ['y_asc', 'Value (Low → High)'],
      ['x_asc', 'Category (A → Z)'],
      ['x_desc', 'Category (Z → A)'],
    ]}
    value={readSortChoice(encoding.sortBy)}
    onChange={(choice) => onChange({ encoding: { sortBy: withSortChoice(encoding.sortBy, choice) } })}
  />
)

/**
 * A value that is no format style fails to compile, but a style left out of this list does not.
 */
export const NUMBER_FORMATS: Choices<NonNullable<ValueFormat['style']>> = [
  ['auto', 'Auto'],
  ['currency', 'Currency ($)'],
  ['percent', 'Percent (%)'],
  ['compact', 'Compact (1.2K)'],
  ['number', 'Standard Number'],
]

/** The number format of the first measure. Shows nothing without a measure. */
export const NumberFormatRow = ({ settings, onChange }: StyleProps) => {
  // The patch carries the whole y list, so the other measures have to be put back behind the
  // changed one or they would be lost.
  const [first, ...others] = settings.encoding.y
  if (!first) return null
  return (
    <SelectRow
      label="Number Format"
      choices={NUMBER_FORMATS}
      value={first.format?.style ?? 'auto'}
      onChange={(style) =>
        onChange({ encoding: { y: [{ ...first, format: { ...first.format, style } }, ...others] } })
      }
    />
  )
}
