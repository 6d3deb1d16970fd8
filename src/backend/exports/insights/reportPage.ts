/*
 * Turns a resolved report into one HTML document, either for a picture of the page or for paper.
 * The title fallback and the photo are settled first, then the content becomes one or more
 * sections, followed by an optional table page and the footer. Tiles take the longest path: they
 * are packed into rows, each row gets a Place with its measures, and every tile is fitted to that
 * place before it becomes markup. Sizes and accents reach the style sheet as custom properties in
 * style attributes, so their names must match the ones used there.
 */
import { APP_BRANDING } from '@/shared/app/branding'
import { getContrastingTextColor } from '@/shared/appearance/contrast'
import { escapeHtml } from '@/shared/escapeHtml'
import { cutTable, describeCut } from '@/shared/exports/cutTable'
import type { ExportKpiCard, ExportSummaryTable } from '@/shared/exports/insightExport'
import {
  DETAILED_PICTURE_PX,
  isFigureRow,
  measureSheetPicture,
  measureTileWidth,
  PAGE_PICTURE_PX,
  type PageMedium,
  PIXELS_PER_INCH,
  packRows,
  packSlides,
  standsAlone,
  sumSpans,
} from '@/shared/exports/tileLayout'
import { DASHBOARD_GRID_COLS } from '@/shared/insights/dashboard/tileSize'
import { alignColumns } from './alignColumns'
import { toLegibleTile } from './legibleTile'
import { blurPhoto } from './pictures'
import { type Report, type ResolvedExportBrandStamp, safeCssHex } from './report'
import type { ReportContent, ReportTile, VisualContent } from './reportContent'
import { buildReportStyles, PAGE_SIZE, PAPER_ZOOM } from './reportStyles'

const CREDIT = `Generated with ${APP_BRANDING.productName}`
const TABLE_ROWS = 40
const TILE_TABLE = { rows: 7, columns: 5 }
/** With fewer columns, a breakdown would show names without their figures. */
const LEAST_COLUMNS = 4
/**
 * These are estimates in characters, not measured widths. A tile of span 6 counts as 72 characters
 * across: cutToWidth divides that into columns of 10, and renderTable into the columns there
 * really are, less 2 for the padding.
 */
const CHARACTERS_PER_SPAN = 12
const CELL_PADDING_CHARACTERS = 2
const CHARACTERS_PER_COLUMN = 10

/** Nothing for a text that is missing or empty. */
const line = (className: string, text: string | undefined): string =>
  text ? `<p class="${className}">${escapeHtml(text)}</p>` : ''

const image = (dataUrl: string, name: string): string => `<img src="${dataUrl}" alt="${escapeHtml(name)}">`

/** The attribute that gives an element and all in it an accent of their own. */
const accented = (accentColor: string | undefined): string => {
  // Both properties are set together, so the text of a table head keeps its contrast with the new
  // accent. Without a usable colour there is no attribute at all, and the element inherits the
  // accent of the page.
  const accent = safeCssHex(accentColor)
  return accent ? ` style="--accent: ${accent}; --on-accent: ${getContrastingTextColor(accent)}"` : ''
}

/** Only words that are too long for their column may break. Otherwise, the browser breaks figures too. */
const renderTable = (table: ExportSummaryTable, colSpan = DASHBOARD_GRID_COLS): string => {
  const { headers, rows, totalsRow, accentColor } = table
  // The characters that fit a column if all columns were equally wide. With span 6 and 6 headers
  // that is 72 / 6 - 2 = 10, so a cell with a word of 11 letters gets the class that lets it
  // break. The division needs at least one header, and resolveVisual drops tables that have none.
  const share = (colSpan * CHARACTERS_PER_SPAN) / headers.length - CELL_PADDING_CHARACTERS
  const aligns = alignColumns(table)
  const cell = (tag: string, text: string, column: number) => {
    const breaks = text.split(' ').some((word) => word.length > share)
    const look = [breaks && 'breaks', aligns[column] === 'right' && 'figures'].filter(Boolean).join(' ')
    return `<${tag}${look && ` class="${look}"`}>${escapeHtml(text)}</${tag}>`
  }
  const row = (tag: string, cells: string[]) =>
    `<tr>${cells.map((text, column) => cell(tag, text, column)).join('')}</tr>`
  return `<table${accented(accentColor)}>
    <thead>${row('th', headers)}</thead>
    <tbody>${rows.map((cells) => row('td', cells)).join('')}</tbody>
    ${totalsRow ? `<tfoot>${row('td', totalsRow)}</tfoot>` : ''}
  </table>${line('note', describeCut(table))}`
}

const renderSummaryTableMarkup = (table: ExportSummaryTable): string =>
  `<div class="frame">${renderTable(cutTable(table, TABLE_ROWS))}</div>`

/**
 * The style sheet divides the width of the card by --length to find a font size at which the value
 * fits on one line. In a card 132px wide inside, 10 characters give 132 / 10 / 0.66 = 20px,
 * whatever larger size the card asks for.
 */
const renderFigure = ({ value, delta, subtitle }: ExportKpiCard): string =>
  `<p class="value" style="--length: ${value.length}">${escapeHtml(value)}</p>
  ${line('delta', delta)}${line('note', subtitle)}`

const renderCard = (card: ExportKpiCard): string =>
  `<div class="card striped"${accented(card.accentColor)}>${line('label', card.label)}${renderFigure(card)}</div>`

/** With a single figure, the tile's title takes the place of the label. */
const renderTileFigure = (card: ExportKpiCard, _: number, { length }: ExportKpiCard[]): string =>
  `<div class="tile-figure"${accented(card.accentColor)}>${length > 1 ? line('label', card.label) : ''}${renderFigure(card)}</div>`

/**
 * The total is overwritten after the spread, so a small tile shows none, even where all of its
 * rows fit.
 */
const cutToCorner = (table: ExportSummaryTable): ExportSummaryTable => ({
  ...cutTable(table, TILE_TABLE.rows, TILE_TABLE.columns),
  totalsRow: undefined,
})

const cutToWidth = (table: ExportSummaryTable, colSpan: number): ExportSummaryTable => {
  // Span 6 gives floor(72 / 10) = 7 columns. Span 3 gives floor(36 / 10) = 3, which is raised to
  // the minimum of 4.
  const columns = Math.floor((colSpan * CHARACTERS_PER_SPAN) / CHARACTERS_PER_COLUMN)
  return cutTable(table, TABLE_ROWS, Math.max(LEAST_COLUMNS, columns))
}

const renderTileContent = (
  content: VisualContent,
  { title, colSpan, isDetailed }: ReportTile,
  room: number,
): string => {
  switch (content.kind) {
    case 'picture':
      return `<div class="tile-picture" style="--room: ${room}px">${image(content.dataUrl, title)}</div>`
    case 'cards':
      return `<div class="tile-figures">${content.cards.map(renderTileFigure).join('')}</div>`
    case 'table':
      return renderTable(
        isDetailed ? cutToWidth(content.table, colSpan) : cutToCorner(content.table),
        colSpan,
      )
  }
}

/**
 * One line of a note at 10px with line height 1.3 is 13px, and the gap in a tile adds 8px. It has
 * to follow those styles.
 */
const NOTE_PX = 21

interface Place {
  medium: PageMedium
  /** Of the tile's row. */
  columns: number
  /**
   * The height for a picture in this row, in CSS pixels, before any notes are taken off.
   */
  picturePx: number
}

/** Notes take their room from the picture, so they don't push the next row onto another page. */
const measureRoom = ({ notes }: ReportTile, { picturePx }: Place): number => picturePx - (notes ? NOTE_PX : 0)

const fitTile = (tile: ReportTile, place: Place): Promise<ReportTile> => {
  const { medium, columns } = place
  // Inches for each CSS pixel. Paper is printed zoomed, so a pixel there is only 0.95 of its usual
  // size, and a tile has to be legible at that smaller size.
  const pixel = (medium === 'paper' ? PAPER_ZOOM : 1) / PIXELS_PER_INCH
  return toLegibleTile(tile, {
    w: measureTileWidth(tile, medium, columns) * pixel,
    h: measureRoom(tile, place) * pixel,
  })
}

const renderTile = async (given: ReportTile, place: Place): Promise<string> => {
  // Measured on the given tile, as fitTile does, so the picture is laid out in the same height its
  // legibility was judged by.
  const room = measureRoom(given, place)
  const tile = await fitTile(given, place)
  const { title, colSpan, notes, content } = tile
  // Only figures colour their tile, and the first card decides for the title's stripe. Each figure
  // inside still sets its own accent.
  const accent = accented(content?.kind === 'cards' ? content.cards[0].accentColor : undefined)
  return `<div class="tile span-${colSpan}${accent && ' striped'}"${accent}>
    <h2>${escapeHtml(title)}</h2>${line('note', notes)}${content ? renderTileContent(content, tile, room) : ''}
  </div>`
}

const renderRow = async (row: ReportTile[], place: Place): Promise<string> => {
  const cells = await Promise.all(row.map((tile) => renderTile(tile, place)))
  return `<div class="row${isFigureRow(row) ? ' figures-row' : ''}" style="--columns: ${place.columns}">${cells.join('')}</div>`
}

const renderTiles = async (tiles: ReportTile[]): Promise<string> => {
  const markup = packRows(tiles).map((row) => {
    // A chart beside a tree was drawn as high as that.
    const picturePx = row.some(({ isDetailed }) => isDetailed) ? DETAILED_PICTURE_PX : PAGE_PICTURE_PX
    // Here a row is always divided into the full grid, so a row whose spans don't add up to it
    // keeps an empty end. On paper, placeOnSheet divides it by the sum of its spans instead, and
    // the row fills the width.
    return renderRow(row, { medium: 'picture', columns: DASHBOARD_GRID_COLS, picturePx })
  })
  return (await Promise.all(markup)).join('')
}

/**
 * The picture height depends on all rows of the sheet, so a row must be placed again when its
 * sheet gets another one.
 */
const placeOnSheet = (row: ReportTile[], rows: ReportTile[][]): Place => ({
  medium: 'paper',
  columns: sumSpans(row),
  picturePx: measureSheetPicture(rows),
})

const renderPaperRows = async (rows: ReportTile[][]): Promise<string> =>
  (await Promise.all(rows.map((row) => renderRow(row, placeOnSheet(row, rows))))).join('')

/** A row of key figures leaves its room to the tree or calendar that comes next, if that can still be read. */
const packSheets = async (tiles: ReportTile[]): Promise<ReportTile[][][]> => {
  const sheets: ReportTile[][][] = []
  // The sheets are decided one after another, because each decision looks at the sheet before it.
  // This loop can't be run in parallel.
  for (const rows of packSlides(tiles)) {
    const above = sheets.at(-1)
    const [[tile] = []] = rows
    const both = [...(above ?? []), ...rows]
    const mayShare = tile && standsAlone(tile) && above?.length === 1 && above.every(isFigureRow)
    // Getting the very same object back means that the tile needed no change at the reduced
    // height. Then its rows are added to the sheet already in the list, which now has two rows and
    // so can't take a further one. Otherwise they begin a sheet of their own.
    if (mayShare && (await fitTile(tile, placeOnSheet([tile], both))) === tile) above.push(...rows)
    else sheets.push(rows)
  }
  return sheets
}

const renderContent = async (content: ReportContent, title: string): Promise<string> => {
  switch (content.kind) {
    case 'tiles':
      return renderTiles(content.tiles)
    case 'picture':
      return `<div class="picture">${image(content.dataUrl, title)}</div>`
    case 'cards':
      return `<div class="cards">${content.cards.map(renderCard).join('')}</div>`
    case 'table':
      return renderSummaryTableMarkup(content.table)
  }
}

const renderBrand = ({ name, logoDataUrl }: ResolvedExportBrandStamp): string =>
  `<p class="brand">${logoDataUrl ? image(logoDataUrl, '') : ''}${escapeHtml(name)}</p>`

/** Begins a page, and goes on to further ones where its body needs them. */
const renderSheet = ({ title, subtitle, date, stamp }: Report, body: string): string =>
  `<section>
    <div class="head">
      <header>
        <div>${stamp ? renderBrand(stamp) : ''}<h1>${escapeHtml(title)}</h1>${line('subtitle', subtitle)}</div>
        ${line('date', date)}
      </header>
      <hr>
    </div>
    ${body}
  </section>`

const renderTablePage = (report: Report): string => {
  const { content, title } = report
  // Content of the kind "table" is already the body of the main section, so only a picture can
  // have its table on an extra page.
  if (content?.kind !== 'picture' || !content.hasTablePage || !content.table) return ''
  const heading = content.table.title?.trim() || `${title} — KPI Detail`
  // Without the stamp, the brand isn't repeated above the table. The footer is made from the
  // unchanged report and keeps it.
  return renderSheet({ ...report, title: heading, stamp: undefined }, renderSummaryTableMarkup(content.table))
}

const describeFooter = ({ stamp, date }: Report): string[] => {
  if (!stamp) return [CREDIT, APP_BRANDING.editionLabel]
  const { name, footerNote, hideTessarelWatermark } = stamp
  // The date takes the place of the credit when that is hidden. If there is no date either, the
  // line is left out.
  return [footerNote ? `${name} · ${footerNote}` : name, hideTessarelWatermark ? date : CREDIT]
}

const renderSheets = async (report: Report, medium: PageMedium): Promise<string> => {
  const { content, title } = report
  // A picture is a single section of any height. Only tiles on paper are split into sheets, each
  // with its own head.
  if (medium === 'picture' || content?.kind !== 'tiles')
    return renderSheet(report, content ? await renderContent(content, title) : '')
  const sheets = (await packSheets(content.tiles)).map(async (rows) =>
    renderSheet(report, `<div class="full">${await renderPaperRows(rows)}</div>`),
  )
  return (await Promise.all(sheets)).join('')
}

/** The document that a PDF or a picture is made of. It loads nothing. */
export const buildReportHtml = async (given: Report, medium: PageMedium): Promise<string> => {
  const report = { ...given, title: given.title || 'Insight Export' }
  const { title, background } = report
  // The blur is worked into the photo itself, at the width of the page, before it is embedded. A
  // photo without blur goes in as it is.
  const photo = background?.blur ? await blurPhoto(background.dataUrl, PAGE_SIZE.width) : background?.dataUrl
  return `<!doctype html>
<html lang="en">
<head><meta charset="utf-8"><title>${escapeHtml(title)}</title><style>${buildReportStyles(report)}</style></head>
<body${background ? ' class="on-photo"' : ''}>
  ${photo ? `<div class="backdrop">${image(photo, '')}</div>` : ''}
  ${await renderSheets(report, medium)}
  ${renderTablePage(report)}
  <footer>${describeFooter(report)
    .map((text) => line('credit', text))
    .join('')}</footer>
</body>
</html>`
}
