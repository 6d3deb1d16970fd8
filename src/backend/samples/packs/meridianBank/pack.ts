/*
 * Declares the catalogue entry of the loan sample, with its heavier content left behind a deferred
 * import.
 */
import { defineGeneratedPack } from '@/backend/samples/generatedPack'
import { MERIDIAN_SLUG } from '@/backend/samples/packs/slugs'

/**
 * The counts are literals, not derived from the content: adding a query, view or insight means
 * raising the matching number here.
 */
export const MERIDIAN_BANK_PACK = defineGeneratedPack({
  slug: MERIDIAN_SLUG,
  name: 'Meridian Bank',
  industry: 'Financial Services & Banking',
  tagline: 'Consumer & commercial loans, US state exposure, payments & credit risk trees.',
  description:
    'Multi-branch banking dataset with 5 relational tables (~4,448 rows), 2 views, Visual Brackwell joins, Credit & Portfolio Health Scorecard, US state lending choropleth, daily origination calendar, 2-level risk decomposition tree, two executive dashboards, and a 2-sheet Net Interest Margin & Loss Reserve worksheet.',
  category: 'finance-risk-people',
  iconKey: 'landmark',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'MAP', 'SHEET', 'WIZARD'],
  tableNames: ['Branches', 'Borrowers', 'LoanProducts', 'Loans', 'Payments'],
  viewCount: 2,
  queryCount: 5,
  insightCount: 11,
  featured: true,
  featuredOrder: 4,
  // The dynamic import keeps the content module from being loaded until this function is called.
  loadContent: () => import('./content'),
})
