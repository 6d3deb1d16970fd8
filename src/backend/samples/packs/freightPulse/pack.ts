/*
 * Describes the freight pack for listing and defers its content to a separate import.
 */
import { defineGeneratedPack } from '@/backend/samples/generatedPack'
import { LOG_SLUG } from '@/backend/samples/packs/slugs'

/**
 * These counts are typed by hand, so they must follow the data: five table names and two views as
 * in the schema, five saved queries.
 */
export const FREIGHTPULSE_PACK = defineGeneratedPack({
  slug: LOG_SLUG,
  name: 'FreightPulse Logistics',
  industry: 'Logistics & Supply Chain',
  tagline: 'Multi-modal US freight lanes, hub throughput, on-time SLA & delay root causes.',
  description:
    'US multi-carrier logistics network with 24 distribution hubs, 18 carriers, 90 interstate routes, 2,850 shipments (2024–2026), 1,450 delivery exceptions, Supply Chain Scorecard, US hub bubble & state choropleth maps, scatter efficiency, and 2-level delay Decomp tree.',
  category: 'operations-property',
  iconKey: 'truck',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'MAP', 'WIZARD'],
  tableNames: ['Warehouses', 'Carriers', 'Routes', 'Shipments', 'DeliveryEvents'],
  viewCount: 2,
  queryCount: 5,
  insightCount: 8,
  featuredOrder: 8,
  // The dynamic import leaves the content module unloaded until this function is called.
  loadContent: () => import('./content'),
})
