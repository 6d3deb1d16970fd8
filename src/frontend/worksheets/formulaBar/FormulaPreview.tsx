/*
 * Shows a formula's result as a pill: a value, an error with an explanation, or a prompt to go on
 * typing. During an edit the draft is evaluated, otherwise the cell's cached result is used. The
 * early returns depend on their order, as an unfinished draft has to be caught before its error
 * would be shown. For errors, explainWholeColumns looks for a reference such as B:B at the place
 * where parsing failed.
 */
import { ShieldAlert } from 'lucide-react'
import { useMemo } from 'react'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Truncate } from '@/frontend/ui/Truncate'
import { toneLook } from '@/frontend/ui/tone'
import { evaluateLivePreview, wrapActiveCellWithIferror } from '@/frontend/worksheets/actions/editing'
import { activeCell, findScene, findSheetByName, type Scene } from '@/frontend/worksheets/actions/scene'
import { isIncompleteFormulaDraft } from '@/frontend/worksheets/formulaDraft'
import { keepFocus, useScene, useWorksheet } from '@/frontend/worksheets/worksheetContext'
import { localForms } from '@/shared/localForms'
import { EMPTY, type ErrorLiteral } from '@/shared/worksheets/cellScalar'
import { formatCellScalar } from '@/shared/worksheets/formatCellScalar'
import { parseFormula } from '@/shared/worksheets/formula/parse'
import { getSheetPopulatedBounds } from '@/shared/worksheets/openWorkbook'
import { formatRangeRef, parseQualifiedRangeRef } from '@/shared/worksheets/references'

/**
 * Used for the tooltip only when there is neither a whole-column hint nor a detail on the error.
 * The Record type demands a text for each code.
 */
const ERROR_EXPLANATIONS: Record<ErrorLiteral, string> = {
  '#DIV/0!': 'Division by zero. Wrap in IFERROR(..., 0) to return 0 safely.',
  '#VALUE!': 'Wrong argument or operand type (e.g. arithmetic on text).',
  '#REF!': 'Invalid or deleted cell reference.',
  '#NAME?': 'Unrecognized function name or identifier.',
  '#N/A': 'Lookup value not found. Wrap in IFERROR(..., "Not found").',
  '#NUM!': 'Invalid numeric calculation or overflow.',
  '#CIRC!': 'Circular reference detected — this cell references itself directly or indirectly.',
}

/**
 * The groups leave out the $ signs, so Orders!$A:B gives "Orders!", "A" and "B". The lookahead at
 * the end rejects B:B2, whose second half is a cell. matchAll throws without the g flag.
 */
const WHOLE_COLUMNS = /((?:'(?:[^']|'')+'|[\w.]+)!)?\$?([a-z]{1,3}):\$?([a-z]{1,3})(?!\w)/gi

/** Formulas read no whole columns, so the range that holds the same is named. */
export const explainWholeColumns = (formula: string, { workbook, sheet }: Scene): string | undefined => {
  const { error } = parseFormula(formula)
  // The match has to touch the place of the error. In ="a:b"+ the quoted text fits the pattern,
  // but the error lies elsewhere, so no hint is given.
  const found = [...formula.matchAll(WHOLE_COLUMNS)].find(
    ({ index, 0: text }) => error && index <= error.start && error.start <= index + text.length,
  )
  if (!found) return
  const [, prefix = '', first, last] = found
  // The row 1 on both sides only makes the text a range that can be parsed. The end row is
  // replaced below.
  const range = parseQualifiedRangeRef(`${prefix}${first}1:${last}1`)
  const read = range?.sheetName === undefined ? sheet : findSheetByName(workbook, range.sheetName)
  // A total would be added to what it sums up.
  const lastRow = (read?.totalsRowIndex ?? Infinity) - 1
  // Rows count from zero. With a totals row at index 4 the range ends at index 3, written as row
  // 4. Without one, Infinity - 1 is still Infinity and the populated end decides. An empty or
  // unknown sheet gives row 1.
  const endRow = Math.min(lastRow, (read && getSheetPopulatedBounds(read)?.endRow) ?? 0)
  return range && `Formulas don't read whole columns. Write ${formatRangeRef({ ...range, endRow })} instead.`
}

const pill = 'flex h-6 max-w-[35%] shrink-0 items-center gap-1.5 rounded-md px-2 text-sm'

/** The result of the selected formula, or of the one that is being typed. */
export const FormulaPreview = ({ formula }: { formula: string }) => {
  const { id } = useWorksheet()
  const cell = useScene(activeCell)
  const isEditing = useScene(({ session }) => session.editing !== null)
  const live = useMemo(
    () => (isEditing ? evaluateLivePreview(id, formula) : undefined),
    [id, formula, isEditing],
  )
  // A formula without a cached result counts as empty, and then no pill is shown.
  const evaluatedScalar = live ?? cell?.formula?.cached ?? EMPTY
  const text = formatCellScalar(evaluatedScalar, cell?.format, localForms())

  // An error is normal halfway through typing, so the draft's text decides whether it is merely
  // incomplete. Without an error only a lone "=" is unfinished.
  const isUnfinished =
    evaluatedScalar.kind === 'error' ? isIncompleteFormulaDraft(formula) : formula.trim() === '='
  if (isEditing && isUnfinished) {
    return (
      <span className={cx(pill, 'bg-track text-muted')}>
        <Truncate>Select a cell or continue typing…</Truncate>
      </span>
    )
  }
  if (evaluatedScalar.kind === 'empty') return null
  if (evaluatedScalar.kind !== 'error') {
    return (
      <output
        title={`Evaluated result: ${text}`}
        className={cx(pill, toneLook.mint, 'font-medium font-mono')}
      >
        <span className="truncate">= {text}</span>
      </output>
    )
  }
  // A plain read and not a hook, which couldn't be called after the early returns.
  const scene = findScene(id)
  const explained = scene && explainWholeColumns(formula, scene)
  // An unknown name and a formula that can't be read are mistakes, which a 0 would hide.
  const mayWrap =
    !isEditing &&
    !['#CIRC!', '#NAME?'].includes(evaluatedScalar.code) &&
    parseFormula(formula).ast !== null &&
    !formula.toUpperCase().includes('IFERROR(')
  // The button changes the stored cell, so it isn't offered during an edit. It is also left out if
  // IFERROR( occurs anywhere in the formula, in upper or lower case, and for #CIRC!, since a
  // wrapped formula would still refer to itself.
  return (
    <>
      <output
        title={explained ?? (evaluatedScalar.detail || ERROR_EXPLANATIONS[evaluatedScalar.code])}
        className={cx(pill, toneLook.rose, 'font-medium font-mono')}
      >
        <ShieldAlert />
        {text}
      </output>
      {mayWrap && (
        <Tooltip text="Wrap this formula in IFERROR(..., 0) to safely handle errors">
          <Button size="small" onMouseDown={keepFocus} onClick={() => wrapActiveCellWithIferror(id)}>
            Wrap IFERROR
          </Button>
        </Tooltip>
      )}
    </>
  )
}
