import { useMemo } from 'react'
import { ChoiceChips } from '@/frontend/ui/ChoiceChips'
import { cx } from '@/frontend/ui/cx'
import { TextField } from '@/frontend/ui/TextField'
import { toneLook } from '@/frontend/ui/tone'
import { formatScorecardNumber } from '@/shared/insights/engine/scorecard/scorecardNumbers'
import { writeFormat } from './buildMetric'
import { type EditorProps, ItemPicker } from './formParts'
import type { CellChoice } from './metricForm'
import { listNumericSheetCells } from './suggestions'
import { type MetricEditor, readLiveCell } from './useMetricEditor'

/** The controls that choose a cell: for the actual, the target or the prior. */
interface CellProps extends EditorProps {
  cell: 'actualCell' | 'targetCell' | 'priorCell'
  /** Needed unless a `Field` around the control has a label. */
  label?: string
}

const NO_ANCHOR = { totalsRow: undefined, sourceEnd: undefined, sourceRow: undefined }

/** Drops the anchor of the earlier cell: the user means the new reference as it stands. */
const choose = ({ form, change }: MetricEditor, cell: CellProps['cell'], choice: Partial<CellChoice>) =>
  change({ [cell]: { ...form[cell], ...NO_ANCHOR, ...choice } })

export const WorksheetPicker = ({ editor, cell, label }: CellProps) => (
  <ItemPicker
    label={label}
    none="Select worksheet…"
    items={editor.context.worksheets}
    value={editor.form[cell].worksheetId}
    onChange={(worksheetId) => choose(editor, cell, { worksheetId, sheetId: '' })}
  />
)

export const SheetPicker = ({ editor, cell, label, none }: CellProps & { none: string }) => {
  const { worksheetId, sheetId } = editor.form[cell]
  const workbook = editor.context.workbooks.get(worksheetId)
  return (
    <ItemPicker
      label={label}
      none={none}
      items={workbook?.sheets ?? []}
      disabled={!workbook}
      value={sheetId}
      onChange={(chosen) => choose(editor, cell, { sheetId: chosen })}
    />
  )
}

interface ReferenceFieldProps {
  label?: string
  placeholder: string
  value: string
  onChange: (reference: string) => void
}

/** Capitals are only a style: changing the text while it is typed would move the caret to the end. */
export const ReferenceField = ({ label, ...field }: ReferenceFieldProps) => (
  <TextField
    aria-label={label}
    className="font-mono text-sm *:uppercase *:placeholder:font-sans *:placeholder:normal-case"
    {...field}
  />
)

export const CellField = ({ editor, cell, ...field }: CellProps & { placeholder: string }) => (
  <ReferenceField
    value={editor.form[cell].cellA1}
    onChange={(cellA1) => choose(editor, cell, { cellA1 })}
    {...field}
  />
)

/** The cell's number as it is now, or why it has none. */
export const CellValue = ({
  editor: { form, context },
  cell,
  prefix = '',
}: CellProps & { prefix?: string }) => {
  const read = readLiveCell(form[cell], context)
  if (!read) return null
  const format = writeFormat(form) ?? context.config.defaultFormat
  return (
    <output
      className={cx(
        'flex min-h-7 items-center self-end rounded-md px-2.5 py-1 text-sm tabular-nums [overflow-wrap:anywhere]',
        read.error ? cx('col-span-full', toneLook.rose) : cx('font-medium', toneLook.mint),
      )}
    >
      {read.error ?? prefix + formatScorecardNumber(read.value, format)}
    </output>
  )
}

const BRIEF_COUNT = 8

/** With a caption, shows each cell with its value. Without one, shows only a few references. */
export const SuggestedCells = ({ editor, cell, caption }: CellProps & { caption?: string }) => {
  const { worksheetId, sheetId, cellA1 } = editor.form[cell]
  const workbook = editor.context.workbooks.get(worksheetId)
  const cells = useMemo(() => listNumericSheetCells(workbook, sheetId), [workbook, sheetId])
  if (cells.length === 0) return null
  return (
    <div className="col-span-full">
      {caption && <p className="mb-1.5 text-muted text-sm">{caption}</p>}
      <ChoiceChips
        code
        aria-label={caption ?? 'Numeric cells'}
        options={cells.slice(0, caption ? undefined : BRIEF_COUNT).map(({ a1, value }) => ({
          value: a1,
          label: a1,
          detail: caption && `(${formatScorecardNumber(value, undefined, undefined, true)})`,
        }))}
        value={cellA1.toUpperCase()}
        onChange={(picked) => choose(editor, cell, { cellA1: picked })}
      />
    </div>
  )
}
