import { DASHBOARD_GRID_COLS } from '@/shared/insights/dashboard/tileSize'
import type { ExportDashboardTile, InsightExportFormat } from './insightExport'

interface Spanned extends Pick<ExportDashboardTile, 'colSpan' | 'isDetailed' | 'isList'> {
  /** Key figures need little room. */
  isFigure?: boolean
}

/** In inches from the slide's top left corner. */
export interface Box {
  x: number
  y: number
  w: number
  h: number
}

/** What lies between a slide's margins. */
export const SLIDE_BODY: Box = { x: 0.55, y: 1.3, w: 12.23, h: 5.6 }
const ROWS_PER_SLIDE = 2
const SLIDE_GAP = 0.2

export const sumSpans = (row: Spanned[]): number => row.reduce((sum, { colSpan }) => sum + colSpan, 0)

/** Puts tiles side by side until a row's columns are used up. */
export const packRows = <Tile extends Spanned>(tiles: Tile[]): Tile[][] => {
  const rows: Tile[][] = []
  for (const tile of tiles) {
    const row = rows.at(-1)
    if (row && sumSpans(row) + tile.colSpan <= DASHBOARD_GRID_COLS) row.push(tile)
    else rows.push([tile])
  }
  return rows
}

export const standsAlone = ({ isDetailed, isList }: Spanned): boolean => Boolean(isDetailed && !isList)

/** The rows of each slide, and of each sheet of paper. A tile full of small text has one to itself. */
export const packSlides = <Tile extends Spanned>(tiles: Tile[]): Tile[][][] => {
  const runs: Tile[][] = []
  for (const tile of tiles) {
    const run = runs.at(-1)
    if (run && ![...run, tile].some(standsAlone)) run.push(tile)
    else runs.push([tile])
  }
  return runs
    .map(packRows)
    .flatMap((rows) =>
      Array.from({ length: Math.ceil(rows.length / ROWS_PER_SLIDE) }, (_, index) =>
        rows.slice(index * ROWS_PER_SLIDE, (index + 1) * ROWS_PER_SLIDE),
      ),
    )
}

/** The rows share the slide's height, and the tiles of each its whole width. */
export const placeOnSlide = <Tile extends Spanned>(rows: Tile[][]): { tile: Tile; box: Box }[] => {
  const h = (SLIDE_BODY.h - SLIDE_GAP * (rows.length - 1)) / rows.length
  return rows.flatMap((row, index) => {
    const spanWidth = (SLIDE_BODY.w - SLIDE_GAP * (row.length - 1)) / sumSpans(row)
    let { x } = SLIDE_BODY
    return row.map((tile) => {
      const box = { x, y: SLIDE_BODY.y + index * (h + SLIDE_GAP), w: spanWidth * tile.colSpan, h }
      x += box.w + SLIDE_GAP
      return { tile, box }
    })
  })
}

/** How much of a tile its frame and heading take up. */
export const SLIDE_TILE_FRAME = { w: 0.28, h: 0.58 }
export const PIXELS_PER_INCH = 96

/** What a page is made for: paper is narrower than a picture, and cut into pages. */
export type PageMedium = 'paper' | 'picture'

/** The width between the margins of a page. */
const PAGE_PX = { paper: 1034, picture: 1212 }
const PAGE_GAP_PX = 12
const PAGE_TILE_FRAME_PX = 30
export const PAGE_PICTURE_PX = 220
export const DETAILED_PICTURE_PX = 640

export const isFigureRow = (row: Spanned[]): boolean => row.every(({ isFigure }) => isFigure)

/**
 * The rows of a sheet fill it, and key figures leave their room to the other row. There is always a heading above,
 * maybe with a brand and a long subtitle.
 */
export const measureSheetPicture = (rows: Spanned[][]): number => {
  if (rows.length === 1) return 490
  return rows.some(isFigureRow) ? 340 : PAGE_PICTURE_PX
}

/** In pixels, the room of a visual that has the page to itself. */
export const measureInsight = (format: InsightExportFormat): { width: number; height: number } => {
  if (format === 'pptx') return { width: 1174, height: 533 }
  return format === 'pdf' ? { width: PAGE_PX.paper, height: 570 } : { width: PAGE_PX.picture, height: 600 }
}

/** In pixels, how wide a tile's picture is on a page, in a row of that many columns. */
export const measureTileWidth = (
  { colSpan }: Spanned,
  medium: PageMedium,
  columns = DASHBOARD_GRID_COLS,
): number =>
  Math.floor(((PAGE_PX[medium] + PAGE_GAP_PX) / columns) * colSpan) - PAGE_GAP_PX - PAGE_TILE_FRAME_PX

/** In pixels, what each tile has for its picture: drawn at this size, its texts can be read. */
export const measurePictures = <Tile extends Spanned>(
  tiles: Tile[],
  format: InsightExportFormat,
): Map<Tile, { width: number; height: number }> => {
  if (format === 'pptx') {
    const placed = packSlides(tiles).flatMap(placeOnSlide)
    return new Map(
      placed.map(({ tile, box }) => [
        tile,
        {
          width: Math.round((box.w - SLIDE_TILE_FRAME.w) * PIXELS_PER_INCH),
          height: Math.round((box.h - SLIDE_TILE_FRAME.h) * PIXELS_PER_INCH),
        },
      ]),
    )
  }
  if (format === 'pdf') {
    return new Map(
      packSlides(tiles).flatMap((rows) => {
        const height = measureSheetPicture(rows)
        return rows.flatMap((row) =>
          row.map(
            (tile) => [tile, { width: measureTileWidth(tile, 'paper', sumSpans(row)), height }] as const,
          ),
        )
      }),
    )
  }
  return new Map(
    tiles.map((tile) => [tile, { width: measureTileWidth(tile, 'picture'), height: PAGE_PICTURE_PX }]),
  )
}
