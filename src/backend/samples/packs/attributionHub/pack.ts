/*
 * Registers the AttributionHub sample pack: its catalogue details are given eagerly, while its
 * content module is fetched by dynamic import when loadContent is called.
 */
import { defineGeneratedPack } from '@/backend/samples/generatedPack'
import { MKTG_SLUG } from '@/backend/samples/packs/slugs'

/**
 * The counts are literals, so they must follow the content: two views in SCHEMA and five entries
 * in queries.
 */
export const ATTRIBUTION_HUB_PACK = defineGeneratedPack({
  slug: MKTG_SLUG,
  name: 'AttributionHub',
  industry: 'Marketing & AdTech',
  tagline: 'Multi-channel ad spend, campaign ROAS scatter, conversion calendar & attribution trees.',
  description:
    '5 relational marketing tables (Channels, Campaigns, AdSets, DailyPerformance, Conversions) spanning 2024–2026 with Attribution & Media Efficiency Scorecard, sparkline KPIs, 2-level Smart-Split Revenue Decomp Tree, Daily Conversion Calendar, Spend vs. Revenue Scatter, ROAS Column Chart, Budget Pie, dual Executive Dashboards, and Media Mix Planner worksheet.',
  category: 'commerce-revenue',
  iconKey: 'megaphone',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'SHEET', 'WIZARD'],
  tableNames: ['Channels', 'Campaigns', 'AdSets', 'DailyPerformance', 'Conversions'],
  viewCount: 2,
  queryCount: 5,
  insightCount: 11,
  featuredOrder: 3,
  // A static import here would load the content along with the catalogue.
  loadContent: () => import('./content'),
})
