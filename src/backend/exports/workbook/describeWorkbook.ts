import { StyleTable } from './cellStyles'
import { describeSheet, type SheetContent } from './describeSheet'
import { escapeXml } from './escapeXml'
import { DOCUMENT, MAIN, PACKAGE, SPREADSHEET, XML } from './xmlNames'

interface WorkbookProperties {
  creator: string
  created: string
  /** The program that opens it trusts no stored result. */
  recalculatesOnLoad?: boolean
}

/**
 * The files inside a workbook, by path, to be read in this order. Written by hand because the spreadsheet library
 * takes 0.3 s to load, longer than the rest of a sample's first open, and keeps a large sheet in memory several times
 * over.
 */
export const describeWorkbook = (
  sheets: readonly SheetContent[],
  properties: WorkbookProperties,
): Record<string, Iterable<string>> => {
  const parts = sheets.map((sheet, index) => ({ sheet, id: index + 1 }))
  const styles = new StyleTable()
  return {
    '[Content_Types].xml': [
      XML,
      `<Types xmlns="${PACKAGE}/content-types">`,
      '<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>',
      '<Default Extension="xml" ContentType="application/xml"/>',
      `<Override PartName="/xl/workbook.xml" ContentType="${SPREADSHEET}.sheet.main+xml"/>`,
      `<Override PartName="/xl/styles.xml" ContentType="${SPREADSHEET}.styles+xml"/>`,
      ...parts.map(
        ({ id }) =>
          `<Override PartName="/xl/worksheets/sheet${id}.xml" ContentType="${SPREADSHEET}.worksheet+xml"/>`,
      ),
      '<Override PartName="/docProps/core.xml" ContentType="application/vnd.openxmlformats-package.core-properties+xml"/>',
      '</Types>',
    ],
    '_rels/.rels': [
      XML,
      `<Relationships xmlns="${PACKAGE}/relationships">`,
      `<Relationship Id="rId1" Type="${DOCUMENT}/officeDocument" Target="xl/workbook.xml"/>`,
      `<Relationship Id="rId2" Type="${PACKAGE}/relationships/metadata/core-properties" Target="docProps/core.xml"/>`,
      '</Relationships>',
    ],
    'docProps/core.xml': [
      XML,
      `<cp:coreProperties xmlns:cp="${PACKAGE}/metadata/core-properties" xmlns:dc="http://purl.org/dc/elements/1.1/"`,
      ' xmlns:dcterms="http://purl.org/dc/terms/" xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance">',
      `<dc:creator>${escapeXml(properties.creator)}</dc:creator>`,
      `<dcterms:created xsi:type="dcterms:W3CDTF">${properties.created}</dcterms:created>`,
      `<cp:lastModifiedBy>${escapeXml(properties.creator)}</cp:lastModifiedBy>`,
      `<dcterms:modified xsi:type="dcterms:W3CDTF">${properties.created}</dcterms:modified>`,
      '</cp:coreProperties>',
    ],
    'xl/workbook.xml': [
      XML,
      `<workbook xmlns="${MAIN}" xmlns:r="${DOCUMENT}"><bookViews><workbookView/></bookViews><sheets>`,
      ...parts.map(
        ({ sheet, id }) => `<sheet name="${escapeXml(sheet.name)}" sheetId="${id}" r:id="rId${id}"/>`,
      ),
      '</sheets>',
      properties.recalculatesOnLoad ? '<calcPr fullCalcOnLoad="1"/>' : '',
      '</workbook>',
    ],
    'xl/_rels/workbook.xml.rels': [
      XML,
      `<Relationships xmlns="${PACKAGE}/relationships">`,
      ...parts.map(
        ({ id }) =>
          `<Relationship Id="rId${id}" Type="${DOCUMENT}/worksheet" Target="worksheets/sheet${id}.xml"/>`,
      ),
      `<Relationship Id="styles" Type="${DOCUMENT}/styles" Target="styles.xml"/>`,
      '</Relationships>',
    ],
    ...Object.fromEntries(
      parts.map(({ sheet, id }) => [`xl/worksheets/sheet${id}.xml`, describeSheet(sheet, styles)]),
    ),
    'xl/styles.xml': styles.describe(),
  }
}
