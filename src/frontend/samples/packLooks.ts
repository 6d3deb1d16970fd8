/*
 * Maps packs and their visual tags to the colours used on the cards and filter pills.
 */
import type { Tone } from '@/frontend/ui/tone'
import type {
  SamplePackCategory,
  SamplePackSummary,
  SamplePackVisualTag,
} from '@/shared/samples/samplePackSummary'
import { ZOZORUD_PACK_ID } from '@/shared/samples/zozorUdIds'

interface PackStyle {
  badge: Tone
  watermark: string
}

const FEATURED_ZOZORUD_STYLE: PackStyle = { badge: 'warm', watermark: 'text-warm' }

/**
 * Typed as a full record, so a category added to the type won't compile until it has a style.
 */
const DOMAIN_STYLE: Record<SamplePackCategory, PackStyle> = {
  'commerce-revenue': { badge: 'sky', watermark: 'text-accent' },
  'finance-risk-people': { badge: 'mint', watermark: 'text-mint-fg' },
  'operations-property': { badge: 'amber', watermark: 'text-warm' },
  'health-energy-education': { badge: 'rose', watermark: 'text-rose-fg' },
  'digital-hospitality-telecom': { badge: 'warm', watermark: 'text-accent' },
}

/**
 * The slug is checked first, so this one pack keeps its own style whatever its category.
 */
export const getPackStyle = ({ slug, category }: SamplePackSummary): PackStyle =>
  slug === ZOZORUD_PACK_ID ? FEATURED_ZOZORUD_STYLE : DOMAIN_STYLE[category]

/**
 * Also has a tone for WIZARD, which cards can show although the filter bar doesn't offer it.
 */
export const VISUAL_TAG_TONES: Record<SamplePackVisualTag, Tone> = {
  SCORECARD: 'accent',
  DECOMP: 'amber',
  CALENDAR: 'mint',
  MAP: 'sky',
  PIVOT: 'accent',
  SHEET: 'mint',
  WIZARD: 'warm',
}
