import { getContrastingTextColor } from '@/shared/appearance/contrast'
import type { ExportKpiCard, ExportSummaryTable } from '@/shared/exports/insightExport'
import { type Report, safeCssHex } from './report'
import { cutTable, type ReportTile, sumSpans, type VisualContent } from './reportContent'
import type { Box, SlideCanvas, SlideCell } from './slideCanvas'

/** A slide with its frame drawn. The colours of the theme are "#RRGGBB". */
export interface Slide extends Pick<Report, 'theme' | 'background'> {
  canvas: SlideCanvas
}

/** What lies between the margins. */
export const COLUMN = { x: 0.55, w: 12.23 }
export const SLIDE_TABLE_ROWS = 15
const SLIDE_TABLE_COLUMNS = 10
const TILE_TABLE = { rows: 6, columns: 5 }
const MAX_CARDS = 4
const CARD_GAP = 0.28
const TILE_GAP = 0.2

/** A band across the box, so far from its sides and its top. */
const band = ({ x, y, w }: Box, inset: number, top: number, h: number): Box => ({
  x: x + inset,
  y: y + top,
  w: w - 2 * inset,
  h,
})

const addCard = ({ canvas, theme, background }: Slide, box: Box, radius: number, width: number): void =>
  canvas.card(box, { color: theme.surface, opacity: background ? 0.9 : 1 }, radius, {
    color: theme.border,
    width,
  })

const toCells = (
  { theme }: Slide,
  { headers, rows, totalsRow, accentColor }: ExportSummaryTable,
  sizes: { bold: number; plain: number },
): SlideCell[][] => {
  const accent = safeCssHex(accentColor)
  const fill = accent ?? theme.primaryAccent
  const color = accent ? getContrastingTextColor(accent) : theme.primaryAccentFg
  // A row with fewer cells than the table has columns makes the deck unreadable.
  const toRow = (cells: string[], look: Omit<SlideCell, 'text'>) =>
    headers.map((_, at): SlideCell => ({ text: cells[at] ?? '', align: at ? 'right' : 'left', ...look }))
  const strong = { size: sizes.bold, bold: true }
  const plain = { size: sizes.plain, color: theme.textPrimary }
  return [
    toRow(headers, { ...strong, color, fill, align: 'left' }),
    ...rows.map((cells, at) => toRow(cells, { ...plain, fill: at % 2 ? theme.surface : theme.background })),
    ...(totalsRow?.length ? [toRow(totalsRow, { ...strong, color: fill, fill: theme.surface })] : []),
  ]
}

export const addTableToSlide = (slide: Slide, table: ExportSummaryTable): void =>
  slide.canvas.table(
    toCells(slide, cutTable(table, SLIDE_TABLE_ROWS, SLIDE_TABLE_COLUMNS), { bold: 10.5, plain: 10 }),
    { ...COLUMN, y: 1.38, h: 5.6 },
    { border: slide.theme.border, margins: [0.06, 0.08] },
  )

const addKpiCards = (slide: Slide, cards: ExportKpiCard[]): void => {
  const { canvas, theme } = slide
  const w = (COLUMN.w - CARD_GAP * (cards.length - 1)) / cards.length
  for (const [index, card] of cards.entries()) {
    const box = { x: COLUMN.x + index * (w + CARD_GAP), y: 2.35, w, h: 2.65 }
    const color = safeCssHex(card.accentColor) ?? theme.primaryAccent
    const text = (top: number, h: number) => band(box, 0.25, top, h)
    addCard(slide, box, 0.14, 1)
    canvas.rectangle(band(box, 0.12, 0.03, 0.06), { color })
    canvas.line(card.label.toUpperCase(), text(0.28, 0.35), {
      size: 11,
      bold: true,
      color: theme.textSecondary,
    })
    canvas.line(card.value, text(0.78, 0.8), { size: cards.length > 2 ? 28 : 36, bold: true, color })
    canvas.line(card.delta, text(1.68, 0.34), { size: 12, bold: true, color: theme.warmAccent })
    canvas.line(card.subtitle, text(2.08, 0.34), { size: 10, color: theme.textSecondary })
  }
}

/** One visual that has the slide to itself. */
export const addVisual = async (slide: Slide, content: VisualContent, title: string): Promise<void> => {
  if (content.kind === 'table') return addTableToSlide(slide, content.table)
  if (content.kind === 'cards') return addKpiCards(slide, content.cards.slice(0, MAX_CARDS))
  const box = { ...COLUMN, y: 1.32, h: 5.55 }
  if (slide.background) addCard(slide, box, 0.14, 0.85)
  await slide.canvas.picture(content.dataUrl, slide.background ? band(box, 0.17, 0.14, 5.27) : box, title)
}

const addTile = async (slide: Slide, { title, content }: ReportTile, box: Box): Promise<void> => {
  const { canvas, theme } = slide
  addCard(slide, box, 0.12, 0.85)
  canvas.line(title, band(box, 0.18, 0.12, 0.3), { size: 11.5, bold: true, color: theme.textPrimary })
  switch (content?.kind) {
    case 'picture':
      return canvas.picture(content.dataUrl, band(box, 0.14, 0.46, box.h - 0.58), title)
    case 'cards': {
      const [{ value, delta, subtitle, accentColor }] = content.cards
      const color = safeCssHex(accentColor) ?? theme.primaryAccent
      canvas.rectangle(band(box, 0.08, 0.02, 0.05), { color })
      canvas.line(value, band(box, 0.2, 0.68, 0.72), { size: 28, bold: true, color })
      canvas.line(delta, band(box, 0.2, 1.48, 0.3), { size: 11, bold: true, color: theme.warmAccent })
      return canvas.line(subtitle, band(box, 0.2, 1.82, 0.28), { size: 9.5, color: theme.textSecondary })
    }
    case 'table': {
      const table = { ...cutTable(content.table, TILE_TABLE.rows, TILE_TABLE.columns), totalsRow: undefined }
      const cells = toCells(slide, table, { bold: 8.5, plain: 8.5 })
      return canvas.table(cells, band(box, 0.16, 0.48, box.h - 0.58), {
        border: theme.border,
        margins: [0.03, 0.05],
      })
    }
  }
}

/** The rows share the slide's height, and the tiles of each its whole width. */
export const addTileRows = async (slide: Slide, rows: ReportTile[][]): Promise<void> => {
  const h = (5.6 - TILE_GAP * (rows.length - 1)) / rows.length
  for (const [index, row] of rows.entries()) {
    const y = 1.3 + index * (h + TILE_GAP)
    const spanWidth = (COLUMN.w - TILE_GAP * (row.length - 1)) / sumSpans(row)
    let { x } = COLUMN
    for (const tile of row) {
      const w = spanWidth * tile.colSpan
      await addTile(slide, tile, { x, y, w, h })
      x += w + TILE_GAP
    }
  }
}
