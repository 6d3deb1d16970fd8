/*
 * Checks the way from an archive's relationships down to single cell values, on XML written out in
 * the tests instead of real files. `makeArchive` stands where a zip archive would and hands out
 * text in pieces, so the scanner has to join what was cut. `readCells` puts cells into a small
 * sheet with fixed styles and collects the rows that `readSheetRows` reports. Several cases use
 * huge names, addresses or row numbers, which must neither take long nor fill the memory.
 */
import { expect, test } from 'vitest'
import { findCellStyle, readCellStyles } from './cellStyles'
import { readSheetRows, type SheetValue } from './readSheetRows'
import { readSharedStrings } from './sharedStrings'
import { WorkbookFormatError } from './workbookErrors'
import { findWorkbookParts } from './workbookParts'
import { createXmlScanner } from './xmlScanner'
import type { ZipArchive } from './zipArchive'

/** Hands every text over in small pieces, as a large file arrives. */
const makeArchive = (files: Record<string, string>): ZipArchive => ({
  // Seven characters are shorter than nearly all tags here, so tags, entities and escapes such as
  // `_x000D_` arrive cut in two. `[\s\S]` also takes line breaks, which a dot would drop. A name
  // that is missing writes nothing, as `ZipArchive` asks.
  readText: async (name, write) => {
    for (const piece of files[name]?.match(/[\s\S]{1,7}/g) ?? []) write(piece)
  },
})

/**
 * Only what follows the last slash of a type is compared, so another base in front would give the
 * same result.
 */
const TYPES = 'http://purl.oclc.org/ooxml/officeDocument/relationships'

test('sheets are found by their relationships, in the order of the workbook', async () => {
  const parts = await findWorkbookParts(
    makeArchive({
      '_rels/.rels': `<Relationships><Relationship Id="a" Type="${TYPES}/officeDocument" Target="/xl/book.xml"/></Relationships>`,
      'xl/book.xml': `<?xml version="1.0"?><x:workbook><x:workbookPr date1904="1"/><x:sheets><!-- <x:sheet name="Old"/> -->
        <x:sheet name="B &amp; &#x416;" sheetId="2" r:id="r2"/><x:sheet name='A>1' sheetId="1" r:id="r1"/>
        <x:sheet name="Chart" sheetId="3" r:id="r3"/></x:sheets></x:workbook>`,
      'xl/_rels/book.xml.rels': `<Relationships><Relationship Target="worksheets/one.xml" Id="r1" Type="${TYPES}/worksheet"/>
        <Relationship Target="/xl/worksheets/two%20b.xml" Id="r2" Type="${TYPES}/worksheet"></Relationship>
        <Relationship Target="charts/c.xml" Id="r3" Type="${TYPES}/chartsheet"/>
        <Relationship Target="../strings.xml" Id="r4" Type="${TYPES}/sharedStrings"/></Relationships>`,
    }),
  )
  // `B & Ж` comes first because the workbook lists it first, although its relationship stands
  // second. The sheet in the XML comment and the chart sheet are left out. Counted from
  // `xl/book.xml`, `../strings.xml` lies at the top of the archive, and `%20` becomes a space.
  expect(parts).toEqual({
    sheets: [
      { name: 'B & Ж', path: 'xl/worksheets/two b.xml' },
      { name: 'A>1', path: 'xl/worksheets/one.xml' },
    ],
    sharedStringsPath: 'strings.xml',
    stylesPath: undefined,
    startsIn1904: true,
  })
})

test('formatted texts are joined, without how they are pronounced', async () => {
  const strings = `<sst><si><t>plain</t></si><si><r><rPr><b/></rPr><t>東</t></r><r><t xml:space="preserve"> 京</t></r>
    <rPh sb="0" eb="1"><t>トウ</t></rPh></si><si><t/></si><si><t>a_x000D_b &lt;c&gt;<![CDATA[ & d]]></t></si></sst>`
  // The empty `<t/>` must still give an entry: cells name a shared string by its place, so leaving
  // one out would shift all that follow.
  expect(await readSharedStrings(makeArchive({ s: strings }), 's')).toEqual([
    'plain',
    '東 京',
    '',
    'a\rb <c> & d',
  ])
})

test.each([
  ['yyyy\\-mm\\-dd', 'date'],
  ['mm', 'date'],
  ['[$-409]d-mmm;@', 'date'],
  ['[$-409]h:mm AM/PM;@', 'time'],
  ['[h]:mm', 'hours'],
  ['[mm]:ss', 'minutes'],
  ['00000', 5],
  ['#,##0.00" days"', undefined],
  ['[Red]0.00_d;\\s0', undefined],
  ['General', undefined],
])('the format %s shows a %s', (code, expected) => {
  // A number stands for the digits to fill up with zeros, so `00000` gives 5. `mm` alone is a
  // month, but `[mm]` counts minutes. Letters in quotes or behind a backslash or underscore are no
  // date.
  expect(findCellStyle(code)).toBe(expected)
})

test('a made-up tag, format or path of any length is read in a moment', async () => {
  // These 900,000 characters stay below the million at which the scanner gives up, so the pattern
  // for tags really has to deal with them.
  const long = 'a['.repeat(450_000)
  createXmlScanner({})(`<${long}`)
  expect(findCellStyle(long)).toBeUndefined()
  const root = `<Relationship Type="${TYPES}/officeDocument" Target="${long}/b.xml"/>`
  const archive: ZipArchive = { readText: async (name, write) => write(name === '_rels/.rels' ? root : '') }
  // The target ends in `.xml` and so passes the first check. The part itself is empty, so no
  // `workbook` element turns up and the second check throws.
  await expect(findWorkbookParts(archive)).rejects.toThrow(WorkbookFormatError)
})

/**
 * A cell's `s` counts the entries of `cellXfs` from 0. The `xf` in `cellStyleXfs` is there to be
 * ignored: if it were counted, `s="1"` would land on format 0 and give a plain number instead of a
 * date.
 */
const readCells = async (cells: string, startsIn1904 = false) => {
  const styles = `<styleSheet><numFmts><numFmt numFmtId="164" formatCode="dd/mm"/><numFmt numFmtId="165" formatCode="00000"/></numFmts>
    <cellStyleXfs><xf numFmtId="14"/></cellStyleXfs>
    <cellXfs><xf numFmtId="0"/><xf numFmtId="14"/><xf numFmtId="164"/><xf numFmtId="20"/><xf numFmtId="46"/><xf numFmtId="165"/></cellXfs></styleSheet>`
  const archive = makeArchive({ styles, sheet: `<worksheet><sheetData>${cells}</sheetData></worksheet>` })
  const cellStyles = await readCellStyles(archive, 'styles')
  const rows: SheetValue[][] = []
  const context = { sharedStrings: ['shared'], cellStyles, startsIn1904 }
  await readSheetRows(archive, 'sheet', context, (values) => rows.push(values))
  return rows
}

// Numbers count days: 45306.4375 is 2024-01-15 plus 0.4375 × 24 = 10.5 hours, and 1.2 days are
// 28.8 hours. Day 59 is 28 February 1900, as Excel counts a 29 February in that year which never
// was. Numbers too large for a date, such as 20240115, stay numbers.
test.each<[string, SheetValue]>([
  ['<c><v>1.5</v></c>', 1.5],
  ['<c t="s"><v>0</v></c>', 'shared'],
  ['<c t="str"><f>A1&amp;"x"</f><v>x_x000A_y</v></c>', 'x\ny'],
  ['<c t="inlineStr"><is><r><t>in</t></r><r><t>line</t></r></is></c>', 'inline'],
  ['<c t="b"><f>A1&gt;1</f><v>1</v></c>', true],
  ['<c t="e"><v>#DIV/0!</v></c>', { error: '#DIV/0!' }],
  ['<c s="1"><v>45306.4375</v></c>', { date: '2024-01-15T10:30:00.000Z' }],
  ['<c s="2"><f>TODAY()</f><v>59</v></c>', { date: '1900-02-28' }],
  ['<c s="1"><v>0</v></c>', { date: '1899-12-30' }],
  ['<c s="3"><v>0</v></c>', '00:00:00'],
  ['<c s="3"><v>0.354166666666667</v></c>', '08:30:00'],
  ['<c s="3"><v>45306.4375</v></c>', { date: '2024-01-15T10:30:00.000Z' }],
  ['<c s="3"><v>1.25</v></c>', '06:00:00'],
  ['<c s="4"><v>1.2</v></c>', 28.8],
  ['<c s="4"><v>-0.0625</v></c>', -1.5],
  ['<c s="5"><v>1067</v></c>', '01067'],
  ['<c s="5"><v>10115</v></c>', 10_115],
  ['<c s="4"><v>-1E+300</v></c>', -1e300],
  ['<c s="1"><v>20240115</v></c>', 20_240_115],
  ['<c s="1"><v>1700000000</v></c>', 1_700_000_000],
  ['<c t="inlineStr"><is><t>a\r\nb&#13;\nc</t></is></c>', 'a\nb\r\nc'],
  ['<c t="d"><v>2024-01-15T10:30:00</v></c>', { date: '2024-01-15T10:30:00.000Z' }],
  ['<c t="d"><v>2024-01-15</v></c>', { date: '2024-01-15' }],
  ['<c t="d"><v>10:10:10</v></c>', '10:10:10'],
  ['<c t="d"><v>PT36H</v></c>', 'PT36H'],
])('%s is %j', async (cell, value) => {
  expect(await readCells(`<row>${cell}</row>`)).toEqual([[value]])
})

test('cells stand where their address says, or behind the one before', async () => {
  const rows = await readCells(
    '<row r="3"><c r="B3"><v>1</v></c><c><v>2</v></c><c r="AA3" s="1"/></row><row><c r="E4"><f>A1</f></c><c r="A4"><v>3</v></c></row>',
  )
  // `Object.entries` lists only places that were set, so it tells a gap from a stored `undefined`.
  // `AA3` and `E4` have no value and leave no entry, and `A4` goes to place 0 though it comes
  // after `E4`.
  expect(rows.map((values) => Object.entries(values))).toEqual([
    [
      ['1', 1],
      ['2', 2],
    ],
    [['0', 3]],
  ])
})

test('a merged value holds for all its rows, and for no other column', async () => {
  const texts = [
    ['North', 'Jan'],
    ['', 'Feb'],
    ['', 'Mar'],
    ['South', 'Jan'],
  ]
  // An empty text writes no cell at all, so the rows below `North` really lack their first one.
  const cellsOf = (row: string[], number: number) =>
    row
      .map((text, place) => (text ? `<c r="${'AB'[place]}${number}" t="str"><v>${text}</v></c>` : ''))
      .join('')
  const rows = texts.map((row, place) => `<row r="${place + 2}">${cellsOf(row, place + 2)}</row>`).join('')
  // Merged ranges stand behind the rows in a sheet. As `readCells` wraps its input in `sheetData`,
  // this closes that element and opens it again for the closing tag that follows.
  const merged =
    '</sheetData><mergeCells><mergeCell ref="A2:A4"/><mergeCell ref="B5:C5"/></mergeCells><sheetData>'
  expect(await readCells(rows + merged)).toEqual([
    ['North', 'Jan'],
    ['North', 'Feb'],
    ['North', 'Mar'],
    ['South', 'Jan'],
  ])
})

test('merged cells that reach beyond the last row are filled in a moment', async () => {
  // This is 2 ** 32 - 2, the highest index an array can have. Going through the rows up to it one
  // by one, for each of the 300 ranges, would take far too long.
  const LAST = 4_294_967_294
  const rows = `<row r="2"><c r="A2"><v>1</v></c></row><row r="${LAST}"><c r="B1"><v>2</v></c></row>`
  const merged = `</sheetData><mergeCells>${'<mergeCell ref="A2:A99999999999"/>'.repeat(300)}</mergeCells><sheetData>`
  // Only the two rows that exist are handed over, none for the gap between them. `B1` still gives
  // column 1 of the last row, as the row's own number counts there.
  expect(await readCells(rows + merged)).toEqual([[1], [1, 2]])
})

test('a cell far beyond the last column does not fill the memory', async () => {
  // `XFD` is 24 × 676 + 6 × 26 + 4 = 16,384, the last column of an Excel sheet.
  expect(await readCells('<row><c r="XFD1"><v>1</v></c></row>')).toMatchObject([{ length: 16_384 }])
  await expect(readCells('<row><c r="ZZZZZZ1"><v>1</v></c></row>')).rejects.toThrow(
    'No sheet has a cell ZZZZZZ1',
  )
})

test('days may count from 1904', async () => {
  // 43844 is 1,462 less than 45306, the number of the same day when counting from 1900.
  expect(await readCells('<row><c s="1"><v>43844</v></c></row>', true)).toEqual([[{ date: '2024-01-15' }]])
})
