import { isFormulaText } from '@/shared/worksheets/cellInput'
import { autoCloseFormulaParens } from '@/shared/worksheets/formula/parse'
import { extractFormulaRefSpans, type FormulaRefSpan } from '@/shared/worksheets/formula/rewrite'
import type { CellEditState, FormulaPointState } from './session'

const REFERENCE_COLORS = 6

/** The signs after which an operand can follow. */
const ENDS_OPEN = /[=(,;+\-*/^&<>:]$/

export const canInsertFormulaRefAt = (draft: string, offset: number): boolean =>
  isFormulaText(draft) && ENDS_OPEN.test(draft.slice(0, offset).trimEnd())

/** The reference that is being pointed at, as long as the caret is right behind it. */
export const activePoint = ({
  pointState,
  cursorStart,
  cursorEnd,
}: CellEditState): FormulaPointState | null =>
  cursorStart === cursorEnd && cursorEnd === pointState?.span.end ? pointState : null

/** Whether a click on a cell would write its reference. */
export const canPoint = (editing: CellEditState): boolean =>
  activePoint(editing) !== null || canInsertFormulaRefAt(editing.draftText, editing.cursorStart)

/** Whether a formula is evidently still being typed, so that its error means nothing yet. */
export const isIncompleteFormulaDraft = (text: string): boolean => {
  const isInString = text.split('"').length % 2 === 0
  const isInParentheses = autoCloseFormulaParens(text) !== text
  return isFormulaText(text) && (isInString || isInParentheses || ENDS_OPEN.test(text.trimEnd()))
}

export interface ColoredReference extends FormulaRefSpan {
  colorIdx: number
}

/** The same cells have the same colour, in the bar and in the grid. */
export const coloredReferences = (text: string): ColoredReference[] => {
  if (!isFormulaText(text)) return []
  const keys: string[] = []
  return extractFormulaRefSpans(text).map((span) => {
    const key = [span.sheetName, span.startRow, span.startCol, span.endRow, span.endCol].join()
    if (!keys.includes(key)) keys.push(key)
    return { ...span, colorIdx: keys.indexOf(key) % REFERENCE_COLORS }
  })
}

export const referenceColor = (colorIdx: number): string => `var(--chart-series-${colorIdx + 1})`

interface FormulaSegment {
  start: number
  text: string
  colorIdx?: number
}

/** Joined, the segments give the text back. */
export const buildHighlightedFormulaSegments = (text: string): FormulaSegment[] => {
  const segments: FormulaSegment[] = []
  let done = 0
  for (const { start, end, colorIdx } of coloredReferences(text)) {
    if (start < done) continue
    segments.push(
      { start: done, text: text.slice(done, start) },
      { start, text: text.slice(start, end), colorIdx },
    )
    done = end
  }
  return [...segments, { start: done, text: text.slice(done) }].filter((segment) => segment.text !== '')
}
