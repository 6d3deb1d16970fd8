import { extractProjectedColumnsFromSelect } from '@/shared/sql/completion/extractTableScopes'
import { topLevelPlaces } from '@/shared/sql/completion/selectList'
import { isKeyword, tokenizeSql } from '@/shared/sql/completion/tokenizeSql'
import { parseCellKey } from '@/shared/worksheets/cellRange'
import { coordToA1 } from '@/shared/worksheets/references'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import { getCellDisplayScalar } from '@/shared/worksheets/worksheetCell'

const MAX_SUGGESTIONS = 12
/** The drawer parses the statement at every key, so it reads only the start of a long one. */
const LONGEST_READ = 20_000

/** Columns that a statement probably returns, without running it. */
export const extractSqlColumnHints = (sql = ''): string[] => {
  const tokens = tokenizeSql(sql.slice(0, LONGEST_READ))
  // Skips the SELECTs of common table expressions, which are in parentheses.
  const [select] = topLevelPlaces(tokens, (token) => isKeyword(token, 'SELECT'))
  return extractProjectedColumnsFromSelect(tokens.slice(select), '', undefined, undefined, new Map())
    .map(({ name }) => name)
    .slice(0, MAX_SUGGESTIONS)
}

const naturalOrder = new Intl.Collator('en', { numeric: true })

/** Formulas first: they are what a worksheet was made for. */
export const listNumericSheetCells = (workbook: WorkbookDocument | null | undefined, sheetId: string) => {
  const { sheets = [], activeSheetId } = workbook ?? {}
  const sheet =
    sheets.find(({ id }) => id === sheetId) ?? sheets.find(({ id }) => id === activeSheetId) ?? sheets[0]
  return Object.entries(sheet?.cells ?? {})
    .flatMap(([key, cell]) => {
      const place = parseCellKey(key)
      const scalar = getCellDisplayScalar(cell)
      if (!place || scalar.kind !== 'number' || !Number.isFinite(scalar.value)) return []
      return { a1: coordToA1(place.row, place.col), value: scalar.value, isFormula: Boolean(cell.formula) }
    })
    .sort((a, b) => Number(b.isFormula) - Number(a.isFormula) || naturalOrder.compare(a.a1, b.a1))
    .slice(0, MAX_SUGGESTIONS)
}

/** To four digits: fewer would move a target by more than its distance to a status. */
export const roundFigure = (figure: number, round = Math.round): number => {
  if (figure === 0) return 0
  const step = 10 ** (Math.floor(Math.log10(Math.abs(figure))) - 3)
  return Number((round(figure / step) * step).toPrecision(6))
}

/** Five percent better than the actual, or a little less. */
export const suggestTarget = (actual: number, isLowerBetter: boolean): number => {
  const grows = actual > 0 !== isLowerBetter
  return roundFigure(grows ? actual * 1.05 : actual / 1.05, isLowerBetter ? Math.ceil : Math.floor)
}
