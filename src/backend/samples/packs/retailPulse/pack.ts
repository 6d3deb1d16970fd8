/*
 * Describes the retail sample pack in plain metadata and leaves the pack's content to a dynamic
 * import.
 */
import { defineGeneratedPack } from '@/backend/samples/generatedPack'
import { RETAIL_SLUG } from '@/backend/samples/packs/slugs'

/**
 * The counts are written by hand and must follow the content: the five entries of the query module
 * and the two views at the end of the schema.
 */
export const RETAIL_PULSE_PACK = defineGeneratedPack({
  slug: RETAIL_SLUG,
  name: 'RetailPulse',
  industry: 'Retail & E-Commerce',
  tagline: 'Omnichannel retail revenue, US state footprint, holiday surges & return root causes.',
  description:
    '6 relational retail tables (Stores, Customers, Products, Orders, OrderItems, Returns) spanning 2024–2026 with Omnichannel Scorecard, US state choropleth map, Category × Channel margin pivot, Daily Order Calendar, 2-level Smart-Split Decomp Tree, dual Executive Dashboards, and Holiday Margin Forecast worksheet.',
  category: 'commerce-revenue',
  iconKey: 'shopping-bag',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'MAP', 'PIVOT', 'SHEET', 'WIZARD'],
  tableNames: ['Stores', 'Customers', 'Products', 'Orders', 'OrderItems', 'Returns'],
  viewCount: 2,
  queryCount: 5,
  insightCount: 11,
  featured: true,
  featuredOrder: 1,
  // Importing the content statically would load it together with this metadata instead of on the
  // first call.
  loadContent: () => import('./content'),
})
