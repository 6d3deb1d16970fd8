/*
 * Describes the pack for listing it, with its names, tags and counts written out by hand, and
 * loads the data and insights separately. The counts have to be kept in step with the schema's two
 * views, the five queries and the eleven insights.
 */
import { defineGeneratedPack } from '@/backend/samples/generatedPack'
import { SAAS_SLUG } from '@/backend/samples/packs/slugs'

export const CLOUDSCALE_SAAS_PACK = defineGeneratedPack({
  slug: SAAS_SLUG,
  name: 'CloudScale SaaS',
  industry: 'B2B SaaS & Subscriptions',
  tagline: 'SaaS ARR cohorts, MRR expansion trends, plan tier mix & invoice billing activity.',
  description:
    '5 relational SaaS tables (Plans, Accounts, Subscriptions, Invoices, SupportTickets) spanning 2024–2026 with SaaS Growth & Retention Scorecard, sparkline ARR/MRR KPIs, 2-level Smart-Split ARR Decomp Tree, Daily Billing Calendar, MRR Line Trend, Plan × Quarter Stacked Bar, Tier Donut, dual Executive Dashboards, and NRR Cohort Worksheet.',
  category: 'commerce-revenue',
  iconKey: 'cloud',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'SHEET', 'WIZARD'],
  tableNames: ['Plans', 'Accounts', 'Subscriptions', 'Invoices', 'SupportTickets'],
  viewCount: 2,
  queryCount: 5,
  insightCount: 11,
  featured: true,
  featuredOrder: 2,
  // The dynamic import puts off loading the seed code, queries and insights until this function is
  // called.
  loadContent: () => import('./content'),
})
