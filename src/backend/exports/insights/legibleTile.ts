import type { Box } from '@/shared/exports/tileLayout'
import { measurePicture } from './pictures'
import type { ReportTile } from './reportContent'

/** How many points a pixel of the picture must have at least. Below that, nobody can read its texts. */
const LEAST_SCALE = 0.6

/** Shows the table in place of a detailed picture that would be too small to read. */
export const toLegibleTile = async (
  tile: ReportTile,
  { w, h }: Pick<Box, 'w' | 'h'>,
): Promise<ReportTile> => {
  const { isDetailed, content } = tile
  if (!isDetailed || content?.kind !== 'picture' || !content.table) return tile
  const { width, height } = await measurePicture(content.dataUrl)
  // The picture was drawn at double resolution.
  const scale = Math.min((w * 72) / (width / 2), (h * 72) / (height / 2))
  return scale < LEAST_SCALE ? { ...tile, content: { kind: 'table', table: content.table } } : tile
}
