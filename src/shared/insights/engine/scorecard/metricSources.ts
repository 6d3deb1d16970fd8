/*
 * Gets a metric's number from rows of data or from a worksheet cell. For rows, the predicates of a
 * source become ordinary insight filters, and a column of what remains is aggregated. For a cell,
 * the sheet is found first, the anchor then leads to where the cell stands now, and its content is
 * read as a number. Failures aren't thrown here but returned as a message beside a null value,
 * which callers must check.
 */
import type { RowValues } from '@/shared/data/cellValue'
import type { Aggregation } from '@/shared/insights/aggregation'
import { createAccumulator, finalizeAccumulator } from '@/shared/insights/engine/rows/accumulator'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { toFiniteNumber } from '@/shared/insights/engine/values/toFiniteNumber'
import type { FilterValue, InsightFilter } from '@/shared/insights/insightFilter'
import type {
  ScorecardCellRef,
  ScorecardSourceFilter,
} from '@/shared/insights/scorecard/scorecardMetricSource'
import { type CellAnchor, findAnchor, followAnchor } from '@/shared/worksheets/cellAnchor'
import { makeCellKey } from '@/shared/worksheets/cellRange'
import { formatCellRef, parseQualifiedCellRef } from '@/shared/worksheets/references'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import { getCellDisplayScalar } from '@/shared/worksheets/worksheetCell'
import { createRowAdder } from './tableSummary'

/** Null without rows, or without a value in them. */
export const aggregateColumn = (
  rows: RowValues[],
  field: string,
  aggregation: Aggregation = 'SUM',
): number | null => {
  // An empty list gives no value rather than 0, so that a metric without data isn't judged as if
  // it had reached zero.
  if (rows.length === 0) return null
  const addRow = createRowAdder(rows, field)
  const accumulator = createAccumulator(aggregation === 'COUNT_DISTINCT')
  for (const row of rows) addRow(accumulator, row)
  return finalizeAccumulator(accumulator, aggregation)
}

/** Without its column a period would be all time, and a target none. */
export const findMissingColumn = (
  columns: readonly { name: string }[],
  ...wanted: (string | undefined)[]
): string | undefined => {
  // Absent names are skipped, and the first one that isn't found is reported. An empty list of
  // columns reports nothing, as a source that isn't loaded has none and carries its own message.
  const missing = wanted.find((name) => name && !columns.some((column) => column.name === name))
  return missing && columns.length > 0 ? `There is no column "${missing}" in the data` : undefined
}

/** A null, which a file may hold, counts as absent. */
export const operandsOf = ({ value, values }: ScorecardSourceFilter): FilterValue[] =>
  (values ?? [value]).flatMap((operand) => operand ?? [])

/**
 * The ids count positions, so they are unique only within one list.
 */
export const toRowFilters = (predicates: ScorecardSourceFilter[] = []): InsightFilter[] =>
  predicates.map((predicate, index) => ({
    id: `metric-filter-${index}`,
    field: predicate.column,
    operator: predicate.operator,
    values: operandsOf(predicate),
    enabled: true,
  }))

export const applyScorecardPredicates = (
  rows: RowValues[],
  predicates?: ScorecardSourceFilter[],
): RowValues[] => filterRows(rows, toRowFilters(predicates))

/**
 * What a read comes to: a number, or null with or without a reason.
 */
export interface ReadNumber {
  value: number | null
  /** Why there is no value. */
  error?: string
}

export const unreadable = (error: string): ReadNumber => ({ value: null, error })

type CellPlace = Pick<ScorecardCellRef, 'cellA1' | 'sheetId' | 'sheetName'> & CellAnchor

/** Finds a sheet by its name or id, else takes the active one. */
const findSheet = (
  { sheets, activeSheetId }: WorkbookDocument,
  { cellA1, sheetId, sheetName }: CellPlace,
) => {
  // A sheet named within the reference itself goes before `sheetName`, and case doesn't matter. A
  // name that matches no sheet falls through to the id, then to the active sheet and the first
  // one.
  const wanted = (parseQualifiedCellRef(cellA1)?.sheetName ?? sheetName)?.toLowerCase()
  return (
    sheets.find(({ name }) => name.toLowerCase() === wanted) ??
    sheets.find(({ id }) => id === sheetId) ??
    sheets.find(({ id }) => id === activeSheetId) ??
    sheets[0]
  )
}

/** The reference as it reads now: a refresh moves cells. Nothing when its row is gone at the source. */
export const followCell = <Ref extends CellPlace>(workbook: WorkbookDocument, ref: Ref): Ref | undefined => {
  const sheet = findSheet(workbook, ref)
  const before = parseQualifiedCellRef(ref.cellA1)
  // Without a sheet or a readable reference there is nothing to follow, so the reference comes
  // back unchanged. Undefined is kept for a row that is gone.
  if (!sheet || !before) return ref
  const place = followAnchor(sheet, before, ref)
  // The new anchor must come after the old one to replace it. What `before` holds besides its
  // place, such as the sheet's name, stays in the rewritten reference.
  return place && { ...ref, ...findAnchor(sheet, place), cellA1: formatCellRef({ ...before, ...place }) }
}

/** The number in a cell. */
export const evaluateWorksheetCellScalar = (
  workbook: WorkbookDocument | null | undefined,
  ref: CellPlace,
): ReadNumber => {
  // Each check needs the one before it: a sheet needs a workbook, and an anchor can be followed
  // only on a sheet and from a readable reference.
  if (!workbook) return unreadable('Workbook not loaded')
  const sheet = findSheet(workbook, ref)
  if (!sheet) return unreadable('Workbook has no sheets')
  const chosen = parseQualifiedCellRef(ref.cellA1)
  if (!chosen) return unreadable(`Invalid cell reference "${ref.cellA1}"`)
  const place = followAnchor(sheet, chosen, ref)
  if (!place) return unreadable(`The row of worksheet cell ${ref.cellA1} is gone at its source`)

  const scalar = getCellDisplayScalar(sheet.cells[makeCellKey(place.row, place.col)])
  // The message names the cell where it stands now: one chosen as B4 that a refresh has moved to
  // B7 is reported as B7.
  const refuse = (reason: string) =>
    unreadable(`Worksheet cell ${formatCellRef({ ...chosen, ...place })} ${reason}`)
  switch (scalar.kind) {
    case 'empty':
      // An empty cell is a failure, not a zero, which would pass for a real figure.
      return refuse('is empty')
    case 'error':
      return refuse(`returned ${scalar.code}`)
    case 'number':
      return Number.isFinite(scalar.value) ? { value: scalar.value } : refuse('is non-finite')
    case 'string': {
      // Text that reads as a number is accepted; other text is quoted in the message.
      const value = toFiniteNumber(scalar.value)
      return value === null ? refuse(`is non-numeric ("${scalar.value}")`) : { value }
    }
    default:
      // A kind that isn't listed above is refused, not converted.
      return refuse('is not numeric')
  }
}
