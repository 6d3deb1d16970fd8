/*
 * Describes the pack for a listing without loading its data: the heavy part sits behind a dynamic
 * import that runs when loadContent is called.
 */
import { defineGeneratedPack } from '@/backend/samples/generatedPack'
import { PROP_SLUG } from '@/backend/samples/packs/slugs'

/**
 * The counts are literals and follow nothing: two views in the schema, four queries and eight
 * insights must be recounted here after a change.
 */
export const CRESTLINE_PACK = defineGeneratedPack({
  slug: PROP_SLUG,
  name: 'Crestline Properties',
  industry: 'Real Estate & Property Mgmt',
  tagline: 'US property portfolio rent roll, occupancy, maintenance trees & cap-rate model.',
  description:
    'Multi-market US property portfolio with 48 residential & commercial properties, 650+ units, 760 tenants, 1,100 leases, 1,220 maintenance requests (2024–2026), Portfolio Performance Scorecard, cluster map, 2-level maintenance Decomp tree, and a 2-sheet Cap Rate Valuation Worksheet.',
  category: 'operations-property',
  iconKey: 'building-2',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'MAP', 'SHEET', 'WIZARD'],
  tableNames: ['Properties', 'Units', 'Tenants', 'Leases', 'MaintenanceRequests'],
  viewCount: 2,
  queryCount: 4,
  insightCount: 8,
  featuredOrder: 9,
  loadContent: () => import('./content'),
})
