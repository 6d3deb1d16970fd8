/*
 * Draws the body of a slide: a table, a row of KPI cards, a picture, or several framed tiles.
 * addVisual gives one visual the whole body, while addTiles places many and has each tile's
 * content fitted to its box. Both share the same helpers: tables are cut to a row and column limit
 * before toCells styles them, and band derives inner boxes from an outer one. Later shapes cover
 * earlier ones, so a card is drawn before what lies on it.
 */
import { getContrastingTextColor } from '@/shared/appearance/contrast'
import { cutTable, describeCut } from '@/shared/exports/cutTable'
import type { ExportKpiCard, ExportSummaryTable } from '@/shared/exports/insightExport'
import { type Box, placeOnSlide, SLIDE_BODY, SLIDE_TILE_FRAME } from '@/shared/exports/tileLayout'
import { alignColumns } from './alignColumns'
import { toLegibleTile } from './legibleTile'
import { type Report, safeCssHex } from './report'
import type { ReportTile, VisualContent } from './reportContent'
import { breakLines, type SlideCanvas, type SlideCell } from './slideCanvas'

/** A slide with its frame drawn. The colours of the theme are "#RRGGBB". */
export interface Slide extends Pick<Report, 'theme' | 'background'> {
  canvas: SlideCanvas
}

/** What lies between the margins. */
export const COLUMN = { x: SLIDE_BODY.x, w: SLIDE_BODY.w }
/**
 * The deck's builder also names this limit in a subtitle, so a table of 40 rows is cut to 15 and
 * announced as 15.
 */
export const SLIDE_TABLE_ROWS = 15
const SLIDE_TABLE_COLUMNS = 10
const TILE_TABLE = { rows: 6, columns: 5 }
const MAX_CARDS = 4
const CARD_GAP = 0.28
/** A short line of small print. */
const NOTE = { size: 9, leastSize: 7 }

/** A band across the box, with the given distances from its sides and its top. */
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
  table: ExportSummaryTable,
  sizes: { bold: number; plain: number },
): SlideCell[][] => {
  const { headers, rows, totalsRow, accentColor } = table
  // The header's text colour goes with its fill: the table's own accent gets a contrasting one,
  // and without a usable accent both come from the theme.
  const accent = safeCssHex(accentColor)
  const fill = accent ?? theme.primaryAccent
  const color = accent ? getContrastingTextColor(accent) : theme.primaryAccentFg
  // toRow walks this list, not the row's own cells, so its length is the width of every row: short
  // rows are padded with empty text and surplus cells are dropped.
  const aligns = alignColumns(table)
  // A row with fewer cells than the table has columns makes the deck unreadable.
  const toRow = (cells: string[], look: Omit<SlideCell, 'text'>) =>
    aligns.map((align, at): SlideCell => ({ text: cells[at] ?? '', align, ...look }))
  const strong = { size: sizes.bold, bold: true }
  const plain = { size: sizes.plain, color: theme.textPrimary }
  return [
    toRow(headers, { ...strong, color, fill }),
    ...rows.map((cells, at) => toRow(cells, { ...plain, fill: at % 2 ? theme.surface : theme.background })),
    ...(totalsRow?.length ? [toRow(totalsRow, { ...strong, color: fill, fill: theme.surface })] : []),
  ]
}

const addFullTable = (slide: Slide, table: ExportSummaryTable, box: Box): void => {
  const cut = cutTable(table, SLIDE_TABLE_ROWS, SLIDE_TABLE_COLUMNS)
  const { theme, canvas } = slide
  // The caption lies above the box, from 0.19 to 0.02 over its top, so callers must leave that
  // room. On a whole slide the table starts at 1.38 and the caption at 1.19.
  canvas.line(describeCut(cut), { ...box, y: box.y - 0.19, h: 0.17 }, { ...NOTE, color: theme.textSecondary })
  canvas.table(toCells(slide, cut, { bold: 10.5, plain: 10 }), box, {
    border: theme.border,
    margins: [0.06, 0.08],
  })
}

export const addTableToSlide = (slide: Slide, table: ExportSummaryTable): void =>
  addFullTable(slide, table, { ...COLUMN, y: 1.38, h: 5.6 })

const addKpiCards = (slide: Slide, cards: ExportKpiCard[]): void => {
  const { canvas, theme } = slide
  const w = (COLUMN.w - CARD_GAP * (cards.length - 1)) / cards.length
  for (const [index, card] of cards.entries()) {
    const box = { x: COLUMN.x + index * (w + CARD_GAP), y: 2.35, w, h: 2.65 }
    const color = safeCssHex(card.accentColor) ?? theme.primaryAccent
    // Places are relative to the card, and the inset counts on both sides: a card 4 wide leaves
    // 3.5 for text, and a top of 0.28 puts the label at 2.63.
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
  // Over a photo the picture lies on a card and shrinks to fit it: 5.55 less 0.14 above and below
  // is 5.27.
  await slide.canvas.picture(content.dataUrl, slide.background ? band(box, 0.17, 0.14, 5.27) : box, title)
}

/** Draws the figures side by side. With a single one, the tile's title takes the place of its label. */
const addFigures = ({ canvas, theme }: Slide, cards: ExportKpiCard[], box: Box, down: number): void => {
  const w = box.w / cards.length
  const muted = { color: theme.textSecondary }
  for (const [index, { label, value, delta, subtitle, accentColor }] of cards.entries()) {
    const place = { ...box, x: box.x + index * w, w }
    const color = safeCssHex(accentColor) ?? theme.primaryAccent
    const text = (top: number, h: number) => band(place, 0.2, top + down, h)
    canvas.rectangle(band(place, 0.08, 0.02, 0.05), { color })
    if (cards.length > 1) canvas.line(label, text(0.58, 0.2), { size: 10, bold: true, ...muted })
    canvas.line(value, text(0.74, 0.66), { size: 28, bold: true, color })
    canvas.line(delta, text(1.48, 0.3), { size: 11, bold: true, color: theme.warmAccent })
    canvas.line(subtitle, text(1.82, 0.28), { size: 9.5, ...muted })
  }
}

const NOTE_LINE = 0.14
const MOST_NOTE_LINES = 4

const addTile = async (slide: Slide, tile: ReportTile, box: Box): Promise<void> => {
  const { canvas, theme } = slide
  const { title, notes, isDetailed } = tile
  // Wraps at the width of the bands below, 0.18 in from each side. Each line pushes the body down
  // by 0.14, so two lines move its top from 0.46 to 0.74 and take 0.28 off its height.
  const noteLines = notes ? breakLines(notes, box.w - 0.36, NOTE.size, MOST_NOTE_LINES) : []
  const noteRoom = NOTE_LINE * noteLines.length
  const body = band(box, 0.14, 0.46 + noteRoom, box.h - SLIDE_TILE_FRAME.h - noteRoom)
  // The content is fitted to the room that the notes leave, so the body has to be known first.
  // Without content, the tile still gets its card, title and notes.
  const { content } = await toLegibleTile(tile, body)
  addCard(slide, box, 0.12, 0.85)
  canvas.line(title, band(box, 0.18, 0.12, 0.3), { size: 11.5, bold: true, color: theme.textPrimary })
  for (const [index, text] of noteLines.entries())
    canvas.line(text, band(box, 0.18, 0.4 + index * NOTE_LINE, 0.18), { ...NOTE, color: theme.textSecondary })
  switch (content?.kind) {
    case 'picture':
      return canvas.picture(content.dataUrl, body, title)
    case 'cards':
      // Figures are placed from the tile's box and already leave room for one note line, so only
      // further ones move them: two lines give 0.14, and the label at 0.72 begins where the last
      // note ends.
      return addFigures(slide, content.cards, box, Math.max(0, noteRoom - NOTE_LINE))
    case 'table': {
      // The 0.2 at the top is for the caption that addFullTable draws above its box.
      if (isDetailed) return addFullTable(slide, content.table, band(body, 0.02, 0.2, body.h - 0.2))
      const cut = { ...cutTable(content.table, TILE_TABLE.rows, TILE_TABLE.columns), totalsRow: undefined }
      canvas.line(describeCut(cut), band(box, 0.18, box.h - 0.24, 0.18), {
        ...NOTE,
        color: theme.textSecondary,
      })
      const cells = toCells(slide, cut, { bold: 8.5, plain: 8.5 })
      return canvas.table(cells, band(body, 0.02, 0, body.h - 0.12), {
        border: theme.border,
        margins: [0.03, 0.05],
      })
    }
  }
}

export const addTiles = async (slide: Slide, rows: ReportTile[][]): Promise<void> => {
  for (const { tile, box } of placeOnSlide(rows)) await addTile(slide, tile, box)
}
