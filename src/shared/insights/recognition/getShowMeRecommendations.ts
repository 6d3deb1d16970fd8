import type { DecompConfig } from '@/shared/insights/decompConfig'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { MapConfig } from '@/shared/insights/mapConfig'
import type { ClassifiedField } from './classifiedField'
import { readEncodingFacts } from './encodingFacts'
import type { ShowMeRecommendation } from './showMeRecommendation'
import { SHOW_ME_VISUAL_META } from './showMeVisualMeta'
import { VISUAL_FITS } from './visualFits'

/** Every visual with how well it fits; the best is recommended. */
export const getShowMeRecommendations = (
  encoding: InsightEncoding,
  fields: ClassifiedField[],
  mapConfig?: MapConfig,
  decompConfig?: DecompConfig,
): ShowMeRecommendation[] => {
  const facts = readEncodingFacts(encoding, fields, mapConfig, decompConfig)
  const rated = SHOW_ME_VISUAL_META.map((meta) => ({ ...meta, ...VISUAL_FITS[meta.visualType](facts) }))
  const [best] = rated.filter(({ compatible }) => compatible).toSorted((a, b) => b.score - a.score)
  return rated.map((visual) => ({ ...visual, recommended: visual === best }))
}
