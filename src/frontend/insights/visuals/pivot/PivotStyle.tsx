/*
 * Draws the settings of a pivot: a switch for each option, then the bar color, sort order and
 * number format. Changes go out through `onChange` and come back as props, as nothing is stored
 * here.
 */
import { MainColorRow } from '@/frontend/insights/style/ColorSettings'
import { NumberFormatRow, SortOrderRow } from '@/frontend/insights/style/EncodingRows'
import { ToggleRow } from '@/frontend/insights/style/StyleRows'
import type { StyleProps } from '@/frontend/insights/visuals/visual'

/**
 * `as const` keeps the names literal, so they can index `pivotOptions` and type its patch.
 */
const OPTIONS = [
  ['showSubtotals', 'Row Subtotals'],
  ['showGrandTotal', 'Grand Total Row'],
  ['showDataBars', 'Inline Data Bars'],
] as const

export const PivotStyle = (props: StyleProps) => {
  // An option that isn't set shows as on, which is why the bar color hides only on an explicit
  // false. Each change spreads the present options so that the others survive.
  const { pivotOptions = {} } = props.settings.encoding
  return (
    <>
      {OPTIONS.map(([option, label]) => (
        <ToggleRow
          key={option}
          label={label}
          value={pivotOptions[option] ?? true}
          onChange={(isOn) =>
            props.onChange({ encoding: { pivotOptions: { ...pivotOptions, [option]: isOn } } })
          }
        />
      ))}
      {pivotOptions.showDataBars !== false && (
        <div className="my-1 rounded-lg border border-line bg-surface px-2 py-0.5">
          <MainColorRow {...props} label="Data Bar Color" />
        </div>
      )}
      <SortOrderRow {...props} />
      <NumberFormatRow {...props} />
    </>
  )
}
