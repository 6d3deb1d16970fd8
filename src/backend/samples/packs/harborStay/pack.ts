/*
 * Describes the hotel sample for a catalogue, with its labels, table names and counts written out
 * by hand, while the content itself is loaded on demand.
 */
import { defineGeneratedPack } from '@/backend/samples/generatedPack'
import { HOSP_SLUG } from '@/backend/samples/packs/slugs'

/**
 * The counts repeat what the queries, schema and insights contain, so they have to be updated
 * together with them.
 */
export const HARBORSTAY_PACK = defineGeneratedPack({
  slug: HOSP_SLUG,
  name: 'HarborStay Hospitality',
  industry: 'Hospitality & Travel',
  tagline: 'Global boutique hotels, RevPAR seasonality, booking channel mix & ADR trends.',
  description:
    'Global hospitality database with 5 relational tables (Properties, RoomTypes, Guests, Bookings, GuestReviews), 2 SQL views, 5 saved queries, 7 insights (Scorecard, KPI, 2-level Decomp, Calendar, World Pin Map, Line, Donut), an animated Executive Dashboard, and a 2-sheet Hotel RevPAR Forecast worksheet.',
  category: 'digital-hospitality-telecom',
  iconKey: 'hotel',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'MAP', 'SHEET', 'WIZARD'],
  tableNames: ['Properties', 'RoomTypes', 'Guests', 'Bookings', 'GuestReviews'],
  viewCount: 2,
  queryCount: 5,
  insightCount: 8,
  featuredOrder: 13,
  // The dynamic import puts off building the hotels and loading the queries until the content is
  // asked for.
  loadContent: () => import('./content'),
})
