/*
 * Exports small workbooks to real files and checks what another reader finds in them: ExcelJS for
 * workbooks, plain text for CSV. Each case goes through `run`, which recalculates the sheets,
 * exports them and then opens the file on a test desktop if asked to. `readBack` loads the file
 * from the same path, so it must follow a finished `run`. A second `run` within a test replaces
 * the file of the first.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import ExcelJS from 'exceljs'
import { expect, test } from 'vitest'
import { getStorageDir } from '@/backend/stores/storageDir'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { createTestDesktop } from '@/desktop/testing/testDesktop'
import { recalculateWorkbook } from '@/shared/worksheets/calculation/recalculate'
import { numberScalar } from '@/shared/worksheets/cellScalar'
import { type OpenSheet, toWorkbookDocument } from '@/shared/worksheets/openWorkbook'
import { sheetOf, workbookOf } from '@/shared/worksheets/testing/workbooks'
import type { WorksheetExportRequest } from '@/shared/worksheets/worksheetExport'
import { exportWorksheet } from './exportWorksheet'
import { openExportedFile } from './openExportedFile'

isolateStorage()

/**
 * A function and not a constant, because the data directory changes before each test and isn't
 * known while the module loads. Nothing here makes "new folder", so a successful export also shows
 * that a missing folder is no obstacle.
 */
const outputPath = () => join(getStorageDir(), 'new folder', 'out')

const run = async (
  sheets: OpenSheet[],
  options: Partial<WorksheetExportRequest> = {},
  desktop = createTestDesktop(),
) => {
  const request: WorksheetExportRequest = {
    format: 'xlsx',
    targetProfile: 'excel',
    scope: 'all_sheets',
    outputPath: outputPath(),
    openAfterExport: false,
    openInNumbers: false,
    ...options,
  }
  // The export writes results next to formulas, so these have to be worked out first.
  const doc = toWorkbookDocument(recalculateWorkbook(workbookOf(...sheets)))
  return openExportedFile(desktop, request, await exportWorksheet(doc, request))
}

const readBack = () => new ExcelJS.Workbook().xlsx.readFile(outputPath())

test('CSV holds the shown values in their places, with long numbers whole and texts disarmed', async () => {
  const money = { value: numberScalar(1234.5), format: { numberFormat: 'currency' as const } }
  // Column A of row 1 is empty but still counts: the filled area ends at C3, which gives three
  // lines of three fields. B3 works out to the text +1 and gets an apostrophe, while A3 is a real
  // number, so its minus sign is left alone.
  const sheet = sheetOf({ B2: 4006381333931, C2: money, A3: -5, B3: '="+"&1', C3: 'say "hi"' })
  expect(await run([sheet], { format: 'csv' })).toMatchObject({ ok: true, sheetCount: 1, rowCount: 3 })
  expect(readFileSync(outputPath(), 'utf8')).toBe(
    ',,\r\n,4006381333931,"$1,234.50"\r\n-5,\'+1,"say ""hi"""\r\n',
  )
  // With the guard switched off, the same text +1 comes out bare.
  await run([sheet], { format: 'csv', sanitizeCsvFormulas: false })
  expect(readFileSync(outputPath(), 'utf8')).toContain('-5,+1,')
})

test('a workbook keeps formulas with their results, kinds, styles, widths and frozen rows', async () => {
  const format = {
    numberFormat: 'percent',
    decimals: 2,
    italic: true,
    align: 'center',
    fillToken: 'mint',
  } as const
  // A9 holds a format and no value, yet it stretches the sheet to 9 rows. With the one row of the
  // second sheet that makes the expected 10. The four formulas are A2 to D2.
  const sheet = sheetOf({
    A1: '2024-01-05',
    B1: { value: numberScalar(0.5), format },
    C1: 'x'.repeat(80),
    A2: '=B1*2',
    B2: '=concat("a<", "concat(")',
    C2: '=1/0',
    D2: '=D2',
    A9: { format: { bold: true, customNumFmt: '0" <m>"' } },
  })
  const second = sheetOf({ A1: 'TRUE' }, 'SHEET1')
  const reply = await run([{ ...sheet, frozenRows: 2, frozenCols: 1, colWidths: { 1: 150 } }, second])
  expect(reply).toMatchObject({ ok: true, sheetCount: 2, rowCount: 10, formulaCount: 4 })

  const workbook = await readBack()
  const [first] = workbook.worksheets
  const values = ['A1', 'A2', 'B2', 'C2', 'D2'].map((address) => first?.getCell(address).value)
  // CONCAT needs its prefix in the file, but the same word inside the quoted text must stay as
  // typed. D2 refers to itself, so it has no result to store.
  expect(values).toEqual([
    new Date('2024-01-05'),
    { formula: 'B1*2', result: 1 },
    { formula: '_xlfn.CONCAT("a<", "concat(")', result: 'a<concat(' },
    { formula: '1/0', result: { error: '#DIV/0!' } },
    { formula: 'D2' },
  ])
  expect(first?.getCell('B1').style).toMatchObject({
    numFmt: '0.00%',
    font: { italic: true },
    alignment: { horizontal: 'center', vertical: 'middle' },
    fill: { fgColor: { argb: 'FFE6F7EE' } },
  })
  expect(first?.getCell('A9').style).toMatchObject({ numFmt: '0" <m>"', font: { bold: true } })
  // The keys of colWidths count from 0, so the 150 belongs to column B and becomes 20. The 80
  // letters in C get a width of 60 and no more.
  expect([1, 2, 3, 4].map((col) => first?.getColumn(col).width)).toEqual([13, 20, 60, undefined])
  expect(first?.views).toMatchObject([{ state: 'frozen', xSplit: 1, ySplit: 2 }])
  // Excel takes sheet names that differ only in case for the same name, so the second one gets a
  // number.
  expect(workbook.worksheets.map(({ name }) => name)).toEqual(['Sheet1', 'SHEET1 (2)'])
  expect([workbook.creator, workbook.lastModifiedBy]).toEqual(['Tessarel', 'Tessarel'])
})

test('a formula that cannot work in the file is written as its result, or as text', async () => {
  // Only the first sheet is exported. A1 needs the sheet Data, which stays behind, so its result 7
  // is written. A2 is no formula that can be worked out and becomes text. A3 refers to its own
  // sheet and remains a formula, the only one counted.
  const sheet = sheetOf({ A1: '=SUM(Data!B2:B9)', A2: "=cmd|'/c calc'!A0", A3: '=_xlfn.ifs(TRUE,Sheet1!A1)' })
  const options = { scope: 'active_sheet', targetProfile: 'google_sheets' } as const
  expect(await run([sheet, sheetOf({ B2: 7 }, 'Data')], options)).toMatchObject({
    sheetCount: 1,
    formulaCount: 1,
  })
  const [first] = (await readBack()).worksheets
  // ExcelJS numbers rows from 1 and leaves index 0 of the list empty, hence the slice.
  expect(first?.getColumn(1).values.slice(1)).toEqual([
    7,
    "=cmd|'/c calc'!A0",
    { formula: 'IFS(TRUE,Sheet1!A1)', result: 7 },
  ])
})

// Undefined means that no formula is stored at all. Q1 and rc need quotes because they read like
// cell references. The last two break limits of Excel: a text of 256 characters where 255 are
// allowed, and a formula of 800 + 8,000 + 1 = 8,801 characters where 8,192 are.
test.each([
  ['=Q1!B2+sum(Q1!b2:B3)', "'Q1'!B2+sum('Q1'!B2:B3)"],
  ["=rc!A1+''!B1", "'rc'!A1+B1"],
  ['=TODAY()-TODAY()', 'TODAY()-TODAY()'],
  ['=ROUND(1.5)', undefined],
  ['=IFERROR(SUM(),1)', undefined],
  [`=LEN("${'x'.repeat(256)}")`, undefined],
  [`=${'1+'.repeat(400)}${' '.repeat(8000)}1`, undefined],
])('%j, which Excel might take for damage, is stored as the formula %j', async (formula, stored) => {
  await run([sheetOf({ A1: formula }), sheetOf({ B2: 5 }, 'Q1'), sheetOf({}, 'rc')])
  expect((await readBack()).worksheets[0]?.getCell('A1').formula).toBe(stored)
})

test('a file that cannot be opened is exported all the same; no sheet is a failure', async () => {
  // The rejected opening must only change openedExternalApp, since the file itself has been
  // written by then.
  const desktop = { ...createTestDesktop(), openPath: () => Promise.reject(new Error('No program')) }
  expect(await run([sheetOf({})], { openAfterExport: true }, desktop)).toMatchObject({
    ok: true,
    openedExternalApp: false,
  })
  expect(await run([])).toEqual({ ok: false, error: 'Workbook contains no sheets to export.' })
})

test('a date before 1900 is text for Excel, which shows no such serial, unless a formula reckons with it', async () => {
  const early = '1850-03-01'
  // D1 reckons with B1, and the MIN on the other sheet covers C1, so these two must remain dates.
  // No formula reaches either A1, which may therefore become text. The reference says sheet1 in
  // lower case, so the match must ignore case.
  const dates = sheetOf({ A1: early, A2: '1899-12-31', A3: '1900-03-01', B1: early, C1: early, D1: '=B1+1' })
  const sheets = [dates, sheetOf({ A1: early, B1: '=MIN(sheet1!C1:C9)' }, 'Other')]
  const readDates = async () => {
    const [first, second] = (await readBack()).worksheets
    return [
      ...['A1', 'A2', 'A3', 'B1', 'C1'].map((at) => first?.getCell(at).value),
      second?.getCell('A1').value,
    ]
  }
  await run(sheets)
  const date = new Date(early)
  // The order is A1, A2, A3, B1 and C1 of the first sheet, then A1 of the other.
  expect(await readDates()).toEqual([early, '1899-12-31', new Date('1900-03-01'), date, date, early])
  await run(sheets, { targetProfile: 'google_sheets' })
  // For Google Sheets the same early date stays a date, even with no formula that uses it.
  expect((await readDates())[0]).toEqual(date)
})
