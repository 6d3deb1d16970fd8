import type { Box } from '@/shared/exports/tileLayout'
import { measurePicture } from './pictures'
import type { ReportTile } from './reportContent'

/** The size in points of a pixel of the picture's own texts. Smaller, and nobody can read them. */
const LEAST_SCALE = 0.6

/** The tile with its table in place of a detailed picture that would be too small to read in its room. */
export const toLegibleTile = async (
  tile: ReportTile,
  { w, h }: Pick<Box, 'w' | 'h'>,
): Promise<ReportTile> => {
  const { isDetailed, content } = tile
  if (!isDetailed || content?.kind !== 'picture' || !content.table) return tile
  const { width, height } = await measurePicture(content.dataUrl)
  // It was drawn with two pixels for each of its own.
  const scale = Math.min((w * 72) / (width / 2), (h * 72) / (height / 2))
  return scale < LEAST_SCALE ? { ...tile, content: { kind: 'table', table: content.table } } : tile
}
