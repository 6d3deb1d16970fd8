/*
 * Shows the form for one chosen function or recipe, with its arguments, options, live result and
 * insert button. The builder belongs to the caller: edits go up as patches through `onChange`, and
 * the formula is built again from the props on each render. Preview and insertion use that same
 * formula and number format, so what is shown is what gets written. The target is the session's
 * anchor cell, and the caller hears of an insertion only when the write reports success.
 */
import { ArrowLeft, Sparkles, Star } from 'lucide-react'
import { type CSSProperties, useEffect, useMemo, useRef } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { cx } from '@/frontend/ui/cx'
import { Field } from '@/frontend/ui/Field'
import { TextField } from '@/frontend/ui/TextField'
import { Truncate } from '@/frontend/ui/Truncate'
import { toneLook } from '@/frontend/ui/tone'
import { setCellInput } from '@/frontend/worksheets/actions/editing'
import { referenceColor } from '@/frontend/worksheets/formulaDraft'
import { useScene, useWorksheet } from '@/frontend/worksheets/worksheetContext'
import { localForms } from '@/shared/localForms'
import { evaluateFormulaPreview } from '@/shared/worksheets/calculation/evaluate'
import type { CellFormat } from '@/shared/worksheets/cellFormat'
import { formatCellScalar } from '@/shared/worksheets/formatCellScalar'
import { availableFillRows, builtFormula, type FormulaBuilder, suitedFormat } from './formulaBuilder'

/**
 * Colors repeat after this many fields, so the fifth field looks like the first.
 */
const FIELD_COLORS = 4

/**
 * A patch names just the fields that change. The receiver has to merge it over the present
 * builder, not replace the builder with it.
 */
interface BuilderProps {
  builder: FormulaBuilder
  onChange: (patch: Partial<FormulaBuilder>) => void
}

const ArgumentFields = ({ builder: { template, texts, focusedField }, onChange }: BuilderProps) => {
  const { kind, args } = template
  // A function such as TODAY takes no arguments, so neither the fields nor the tip about picking
  // cells would make sense.
  if (args.length === 0) return null
  return (
    <>
      <div className="grid grid-cols-2 gap-2 *:min-w-0 *:only:col-span-2">
        {args.map(({ key, label, placeholder }, index) => {
          const color = referenceColor(index % FIELD_COLORS)
          // The mark stays while the grid has the keys: it shows where a pick will go.
          const mark: CSSProperties = { borderColor: color, boxShadow: `0 0 0 1px ${color}` }
          // Focusing a field records its index, which the mark and the tip below follow. An edit
          // copies `texts` with one entry replaced. `with` throws a RangeError for an index past
          // the end, so `texts` must have an entry for each argument, even if empty.
          return (
            <Field
              key={key}
              label={
                <span
                  title={kind === 'function' ? placeholder : undefined}
                  className="flex items-center gap-1.5"
                >
                  <span className="size-2 shrink-0 rounded-full" style={{ background: color }} />
                  <span className="truncate">{label}</span>
                </span>
              }
            >
              <TextField
                value={texts[index] ?? ''}
                placeholder={placeholder}
                className="font-mono text-sm [&>input]:placeholder:font-sans"
                style={index === focusedField ? mark : undefined}
                onFocus={() => onChange({ focusedField: index })}
                onChange={(text) => onChange({ texts: texts.with(index, text) })}
              />
            </Field>
          )
        })}
      </div>
      <p className="text-muted text-xs">
        Tip: Click or drag cells directly on the spreadsheet grid to fill{' '}
        <strong className="font-semibold text-secondary">{args[focusedField]?.key}</strong>.
      </p>
    </>
  )
}

/**
 * Each box depends on the template or the cell, and `empty:hidden` removes the row when none
 * applies, so that it leaves no gap. Ticking the variance box also turns the format label from the
 * recipe's own sign to "%", because `suitedFormat` then answers percent.
 */
const Options = ({ builder, fillRows, onChange }: BuilderProps & { fillRows: number }) => {
  const { template } = builder
  return (
    <div className="flex flex-wrap gap-x-3 gap-y-1 text-sm leading-5 empty:hidden">
      {fillRows > 0 && (
        <Checkbox checked={builder.fillsDown} onChange={(fillsDown) => onChange({ fillsDown })}>
          Fill down {fillRows.toLocaleString()} rows
        </Checkbox>
      )}
      {template.kind === 'recipe' && (
        <Checkbox checked={builder.appliesFormat} onChange={(appliesFormat) => onChange({ appliesFormat })}>
          Format as {suitedFormat(builder) === 'percent' ? '%' : '$'}
        </Checkbox>
      )}
      {template.kind === 'recipe' && template.offersPercent && (
        <Checkbox checked={builder.asPercent} onChange={(asPercent) => onChange({ asPercent })}>
          % Variance
        </Checkbox>
      )}
    </div>
  )
}

const LivePreview = ({ formula, numberFormat }: CellFormat & { formula: string }) => {
  const workbook = useScene((scene) => scene.workbook)
  const sheetId = useScene(({ sheet }) => sheet.id)
  // Evaluates again only when the workbook, the sheet or the formula changes. A change of number
  // format just formats the same result anew.
  const livePreviewScalar = useMemo(
    () => evaluateFormulaPreview(workbook, sheetId, formula),
    [workbook, sheetId, formula],
  )
  // An error turns the box rose and puts its detail in the tooltip. A result that formats to an
  // empty text shows a dash, so the line does not look unfinished.
  return (
    <div className="overflow-hidden rounded-md border border-line text-sm">
      <code title={formula} className="block select-text truncate bg-subtle px-2.5 py-1 font-mono">
        {formula}
      </code>
      <output
        title={livePreviewScalar.kind === 'error' ? livePreviewScalar.detail : undefined}
        className={cx(
          'flex justify-between gap-3 px-2.5 py-1',
          toneLook[livePreviewScalar.kind === 'error' ? 'rose' : 'mint'],
        )}
      >
        <span className="shrink-0">Live Preview</span>
        <Truncate className="font-mono font-semibold">
          {formatCellScalar(livePreviewScalar, { numberFormat }, localForms()) || '—'}
        </Truncate>
      </output>
    </div>
  )
}

interface BuilderCardProps extends BuilderProps {
  onBack: () => void
  onInserted: () => void
}

/** One field for each argument, and what the formula would give. */
export const BuilderCard = ({ builder, onChange, onBack, onInserted }: BuilderCardProps) => {
  const { id } = useWorksheet()
  // Read from the scene, so the target and the fill count follow the anchor when it moves. The
  // field texts do not: they stay as the builder holds them.
  const cell = useScene(({ session }) => session.anchor)
  const fillRows = useScene(({ sheet, session }) => availableFillRows(sheet, session.anchor))
  const card = useRef<HTMLElement>(null)
  // The function may have been chosen far down the list.
  useEffect(() => {
    card.current?.scrollIntoView({ block: 'nearest' })
    // Takes the first match in document order: the first text field, or the insert button when the
    // template has no fields. It runs on mount only, so typing later does not lose the focus.
    card.current?.querySelector<HTMLElement>('input[type=text], [data-main-action]')?.focus()
  }, [])

  const { template } = builder
  const formula = builtFormula(builder)
  // Undefined leaves the format out of both the preview and the insertion. That is so when the box
  // is unticked, and for functions, which have no suited format.
  const numberFormat = builder.appliesFormat ? suitedFormat(builder) : undefined
  const Sign = template.kind === 'recipe' ? Star : Sparkles
  const handleInsert = () => {
    // The number of rows is taken at the moment of the click, and 0 means that just the one cell
    // is asked for.
    const fillDownRowCount = builder.fillsDown ? fillRows : 0
    // When the write does not succeed, the card stays open with its texts, so nothing typed is
    // lost.
    if (setCellInput(id, cell, formula, { label: 'Insert Formula', fillDownRowCount, numberFormat }))
      onInserted()
  }

  return (
    <section
      ref={card}
      aria-label={template.name}
      className="flex flex-col gap-2.5 rounded-xl border border-hairline bg-surface p-3 shadow-low"
    >
      <header>
        <div className="-mt-0.5 -mr-1 flex items-center gap-1.5">
          <Sign className="text-warm" />
          <h3 className="flex-1 font-semibold">{template.name}</h3>
          <Button variant="muted" size="small" icon={ArrowLeft} onClick={onBack}>
            All
          </Button>
        </div>
        <p className="text-secondary text-sm">{template.description}</p>
        {template.kind === 'function' && (
          <p className="mt-1 font-mono text-muted text-xs">{template.signature}</p>
        )}
      </header>
      <ArgumentFields builder={builder} onChange={onChange} />
      <Options builder={builder} fillRows={fillRows} onChange={onChange} />
      <LivePreview formula={formula} numberFormat={numberFormat} />
      <Button variant="primary" data-main-action onClick={handleInsert}>
        Insert Formula
      </Button>
    </section>
  )
}
