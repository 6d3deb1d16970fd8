/*
 * Writes an xlsx workbook by hand as a set of XML parts and packs them into a zip archive.
 * buildWorkbook lays out the fixed parts and numbers the sheets; describeSheet and describeCell
 * turn the content into rows and cells. The parts refer to one another by path and id, so a name
 * changed in one place must be changed in the others.
 */
import { zipFiles } from './zipFiles'

type CellContent = string | number

export interface SheetContent {
  name: string
  /** Each column's header with its width in characters. */
  columns: Readonly<Record<string, number>>
  /**
   * Cells belong to columns by their position, so each row must follow the order of the columns.
   */
  rows: readonly (readonly CellContent[])[]
}

interface WorkbookProperties {
  creator: string
  /**
   * Goes into the XML unescaped and is declared as W3CDTF, so it must be a date in that form, such
   * as 2025-10-01T00:00:00Z.
   */
  created: string
}

/**
 * A plain workbook of texts and numbers, for at most 26 columns. Loading the spreadsheet library takes 0.3 s,
 * longer than the rest of a sample's first open, for which the user waits.
 */
export const buildWorkbook = (sheets: readonly SheetContent[], properties: WorkbookProperties): Buffer => {
  // Counts from 1. The same number forms the file name, the sheetId and the relationship id: the
  // second sheet is sheet2.xml, and rId2 in the workbook leads to it.
  const parts = sheets.map((sheet, index) => ({ sheet, id: index + 1 }))
  return zipFiles({
    '[Content_Types].xml': xml(
      `<Types xmlns="${PACKAGE}/content-types">`,
      '<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>',
      '<Default Extension="xml" ContentType="application/xml"/>',
      `<Override PartName="/xl/workbook.xml" ContentType="${SPREADSHEET}.sheet.main+xml"/>`,
      ...parts.map(
        ({ id }) =>
          `<Override PartName="/xl/worksheets/sheet${id}.xml" ContentType="${SPREADSHEET}.worksheet+xml"/>`,
      ),
      '<Override PartName="/docProps/core.xml" ContentType="application/vnd.openxmlformats-package.core-properties+xml"/>',
      '</Types>',
    ),
    '_rels/.rels': xml(
      `<Relationships xmlns="${PACKAGE}/relationships">`,
      `<Relationship Id="rId1" Type="${DOCUMENT}/officeDocument" Target="xl/workbook.xml"/>`,
      `<Relationship Id="rId2" Type="${PACKAGE}/relationships/metadata/core-properties" Target="docProps/core.xml"/>`,
      '</Relationships>',
    ),
    'docProps/core.xml': xml(
      `<cp:coreProperties xmlns:cp="${PACKAGE}/metadata/core-properties" xmlns:dc="http://purl.org/dc/elements/1.1/"`,
      ' xmlns:dcterms="http://purl.org/dc/terms/" xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance">',
      `<dc:creator>${escapeXml(properties.creator)}</dc:creator>`,
      `<dcterms:created xsi:type="dcterms:W3CDTF">${properties.created}</dcterms:created>`,
      '</cp:coreProperties>',
    ),
    'xl/workbook.xml': xml(
      `<workbook xmlns="${MAIN}" xmlns:r="${DOCUMENT}"><sheets>`,
      ...parts.map(
        ({ sheet, id }) => `<sheet name="${escapeXml(sheet.name)}" sheetId="${id}" r:id="rId${id}"/>`,
      ),
      '</sheets></workbook>',
    ),
    'xl/_rels/workbook.xml.rels': xml(
      `<Relationships xmlns="${PACKAGE}/relationships">`,
      ...parts.map(
        ({ id }) =>
          `<Relationship Id="rId${id}" Type="${DOCUMENT}/worksheet" Target="worksheets/sheet${id}.xml"/>`,
      ),
      '</Relationships>',
    ),
    ...Object.fromEntries(
      parts.map(({ sheet, id }) => [`xl/worksheets/sheet${id}.xml`, describeSheet(sheet)]),
    ),
  })
}

/**
 * These constants stand below buildWorkbook but are read only when it runs, after the module has
 * loaded.
 */
const MAIN = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main'
const DOCUMENT = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'
const PACKAGE = 'http://schemas.openxmlformats.org/package/2006'
/**
 * The start of a content type, which is completed where it is used, as with .worksheet+xml.
 */
const SPREADSHEET = 'application/vnd.openxmlformats-officedocument.spreadsheetml'

/**
 * The declaration must be the very first thing in a part. The lines are joined with nothing
 * between them, so a line that continues a tag brings its own leading space.
 */
const xml = (...lines: string[]) =>
  `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n${lines.join('')}`
/**
 * The ampersand must go first; otherwise the one in &lt; would be escaped again into &amp;lt;.
 * Double quotes are covered because sheet names stand in attributes.
 */
const escapeXml = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('"', '&quot;')

/**
 * The headers become row 1 and the data starts at row 2. Column numbers count from 1 here, while
 * describeCell gets them from 0.
 */
const describeSheet = ({ columns, rows }: SheetContent): string =>
  xml(
    `<worksheet xmlns="${MAIN}"><cols>`,
    ...Object.values(columns).map(
      (width, index) => `<col min="${index + 1}" max="${index + 1}" width="${width}" customWidth="1"/>`,
    ),
    '</cols><sheetData>',
    ...[Object.keys(columns), ...rows].map(
      (cells, index) =>
        `<row r="${index + 1}">${cells.map((cell, column) => describeCell(cell, column, index + 1)).join('')}</row>`,
    ),
    '</sheetData></worksheet>',
  )

const describeCell = (cell: CellContent, column: number, row: number): string => {
  // Column 0 in row 1 is A1 and column 25 is Z. The next character code is no letter, hence the
  // limit of 26 columns.
  const place = `${String.fromCharCode(65 + column)}${row}`
  // Text is written into the cell itself, so the workbook needs no part for shared strings.
  return typeof cell === 'number'
    ? `<c r="${place}"><v>${cell}</v></c>`
    : `<c r="${place}" t="inlineStr"><is><t>${escapeXml(cell)}</t></is></c>`
}
