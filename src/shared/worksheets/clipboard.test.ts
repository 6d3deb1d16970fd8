/*
 * Checks how a range is copied as HTML and TSV and how pasted TSV is read, partly by sending a
 * copy straight back through the parser. `localForms` is replaced by a spy that still runs the
 * real function until a test gives it the forms of a locale. The reset after each test keeps that
 * locale from reaching the next one.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { localForms } from '@/shared/localForms'
import { numberScalar } from './cellScalar'
import { parseTsvClipboard, serializeRangeForClipboard } from './clipboard'
import { sheetOf } from './testing/workbooks'

vi.mock(import('@/shared/localForms'), { spy: true })

afterEach(() => {
  vi.mocked(localForms).mockReset()
})

test('a copy carries formulas, exact numbers and formatted texts, in both forms', () => {
  const sheet = sheetOf({
    C3: { formula: { raw: '=A1&"<"', cached: numberScalar(84) } },
    D3: 0.1 + 0.2,
    C4: { value: numberScalar(1234.5), format: { numberFormat: 'currency' } },
    D4: 'a"<b>',
  })
  // Without a range the copy starts at C3, the first populated corner. HTML shows the cached 84
  // and the rounded 0.3, while TSV carries the formula, its quotes doubled, and all digits of the
  // sum.
  expect(serializeRangeForClipboard(sheet)).toEqual({
    html:
      '<table><tbody><tr><td data-sheets-formula="=A1&amp;&quot;&lt;&quot;">84</td><td>0.3</td></tr>' +
      '<tr><td>$1,234.50</td><td>a"&lt;b&gt;</td></tr></tbody></table>',
    tsv: '"=A1&""<"""\t0.30000000000000004\n$1,234.50\t"a""<b>"',
    rowCount: 2,
    colCount: 2,
    truncated: false,
  })
  // With nothing populated the range ends before it starts, and both counts come to 0.
  expect(serializeRangeForClipboard(sheetOf({}))).toMatchObject({
    html: '<table><tbody></tbody></table>',
    rowCount: 0,
    colCount: 0,
  })
})

test.each(['=IMPORTXML(A2)', ' =1+1', '@SUM(1)', '-1'])(
  'the text %j comes back from the clipboard as text',
  (text) => {
    const { tsv, html } = serializeRangeForClipboard(sheetOf({ A1: `'${text}` }))
    expect(html).toContain(`<td>'${text}</td>`)
    // The copy has put an apostrophe before the text, and the paste takes it off again.
    expect(parseTsvClipboard(tsv)[0]?.[0]).toMatchObject({ isFormula: false, scalar: { value: text } })
  },
)

// Only the locale that groups thousands with a comma keeps the grouping and the dollar sign; the
// others get bare digits with their own decimal sign.
test.each([
  ['de', '1100\t1234,50\t1234,50\t2,75\t12,5%'],
  ['de-CH', '1100\t1234.50\t1234.50\t2.75\t12.5%'],
  ['en-GB', '1,100\t1,234.50\t$1,234.50\t2.75\t12.5%'],
])('a copy in %s is read by spreadsheets of that language, and by this one', (locale, tsv) => {
  // This has to run before the mock gets its return value, so that the forms come from the real
  // function.
  const forms = localForms(locale)
  vi.mocked(localForms).mockReturnValue(forms)
  const sheet = sheetOf({
    A1: { value: numberScalar(1100), format: { numberFormat: 'integer' } },
    B1: { value: numberScalar(1234.5), format: { numberFormat: 'number' } },
    C1: { value: numberScalar(1234.5), format: { numberFormat: 'currency' } },
    D1: { value: numberScalar(2.75) },
    E1: { value: numberScalar(0.125), format: { numberFormat: 'percent' } },
  })
  const copy = serializeRangeForClipboard(sheet)
  // With its tags stripped, the HTML must show the same texts as the TSV.
  expect([copy.tsv, copy.html.replace(/<\/td><td>/g, '\t').replace(/<[^>]+>/g, '')]).toEqual([tsv, tsv])
  const [read = []] = parseTsvClipboard(copy.tsv)
  expect(read.map((cell) => !cell.isFormula && cell.scalar)).toEqual(
    [1100, 1234.5, 1234.5, 2.75, 0.125].map(numberScalar),
  )
})

test('a large copy keeps its first rows', () => {
  const range = { startRow: 0, startCol: 0, endRow: 9999, endCol: 10 }
  // Rows are kept whole: 4545 rows of 11 cells make 49,995 cells.
  expect(serializeRangeForClipboard(sheetOf({}), range)).toMatchObject({ rowCount: 4545, truncated: true })
})

// A last line break adds no row, a quote inside a started field is plain text, an unclosed quote
// swallows the tab, and a lone `=` is no formula.
test.each([
  ['a\tb\r\nc', [['a', 'b'], ['c']]],
  ['x\t\n', [['x', '']]],
  ['"one\ntwo"\tz', [['one\ntwo', 'z']]],
  ['"a""b"c\td"e', [['a"bc', 'd"e']]],
  ['"open\tend', [['open\tend']]],
  [' =SUM(A1:A2) \t=', [['=SUM(A1:A2)', '=']]],
  ['\n', []],
])('the pasted text %j has the fields %j', (text, fields) => {
  expect(parseTsvClipboard(text).map((row) => row.map(({ raw }) => raw))).toEqual(fields)
})
