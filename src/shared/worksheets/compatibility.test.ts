/*
 * Checks the compatibility report and the quick fix on workbooks whose only formula stands in B2.
 * They are recalculated first, because the report reads circular and broken references from the
 * cached result as well as from the text.
 */
import { expect, test } from 'vitest'
import { recalculateWorkbook } from './calculation/recalculate'
import { applyCompatibilityQuickFixes, checkWorkbookCompatibility } from './compatibility'
import { cellOf, sheetOf, workbookOf } from './testing/workbooks'

const withFormula = (formula: string) => recalculateWorkbook(workbookOf(sheetOf({ B2: formula })))

// Each row gives a formula, parts of the expected messages in order, the status for Excel and
// Google Sheets, and the one for Apple Numbers.
test.each([
  ['=1/0', [], 'compatible', 'compatible'],
  ['=CONCAT(concat(1))', ['CONCAT uses OOXML _xlfn.CONCAT in Excel'], 'compatible', 'compatible'],
  ['=B2', ['Circular reference detected'], 'warning', 'warning'],
  ['=#REF!', ['Broken cell or sheet reference'], 'warning', 'warning'],
  ['=IFERROR(#REF!+#REF!,0)', ['Formula contains a broken #REF!'], 'warning', 'warning'],
  ['=1+', ['Formula syntax error: Unexpected token "EOF"'], 'warning', 'warning'],
  ['=IFNA(1,2)', ['IFNA is not supported'], 'compatible', 'incompatible'],
  [
    '=MaxIfs(#REF!)',
    ['Function "MaxIfs" is outside Tessarel\'s 42', 'Formula contains'],
    'incompatible',
    'incompatible',
  ],
])('%s is reported as %j', (formula, messages, excel, numbers) => {
  const { issues, targetStatus, fullyCompatibleCount } = checkWorkbookCompatibility(withFormula(formula))
  expect(issues).toMatchObject(
    messages.map((text) => ({ cellA1: 'B2', message: expect.stringContaining(text) })),
  )
  expect(targetStatus).toEqual({ excel, google_sheets: excel, apple_numbers: numbers })
  // The note on CONCAT is only informational, so that formula still counts as fully compatible.
  expect(fullyCompatibleCount).toBe(numbers === 'compatible' ? 1 : 0)
})

test('the quick fix renames the calls of IFNA and nothing else', () => {
  const fixed = applyCompatibilityQuickFixes(withFormula('=ifna(_xlfn.IFNA(A1, "IFNA("), 0)'))
  // The `_xlfn.` prefix goes with the name, while the text in quotes stays.
  expect(cellOf(fixed, 'B2')?.formula?.raw).toBe('=IFERROR(IFERROR(A1, "IFNA("), 0)')
  // The quoted text still contains IFNA, yet no call is left to rename, so the same object comes
  // back.
  expect(applyCompatibilityQuickFixes(fixed)).toBe(fixed)
})
