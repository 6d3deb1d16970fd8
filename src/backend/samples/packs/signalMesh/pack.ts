/*
 * Describes the telecom sample as plain data and leaves its content to be imported on demand.
 */
import { defineGeneratedPack } from '@/backend/samples/generatedPack'
import { TELCO_SLUG } from '@/backend/samples/packs/slugs'

/**
 * The counts and table names are written by hand and must follow the content: five tables from the
 * seeding code, five queries, and eight insights including the dashboard.
 */
export const SIGNALMESH_PACK = defineGeneratedPack({
  slug: TELCO_SLUG,
  name: 'SignalMesh Telecom',
  industry: 'Telecom & IT Operations',
  tagline: 'US cell tower reliability, outage hotspots, latency trends & downtime root causes.',
  description:
    'US telecom & NOC reliability dataset with 5 relational tables (CellTowers, ServicePlans, Subscribers, UsageMetrics, NetworkIncidents), 2 SQL views, 5 saved queries, 7 insights (Scorecard, KPI, 2-level Decomp, Calendar, US Pin Map, Line, Bar), and an animated Executive Dashboard.',
  category: 'digital-hospitality-telecom',
  iconKey: 'radio-tower',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'MAP', 'WIZARD'],
  tableNames: ['CellTowers', 'ServicePlans', 'Subscribers', 'UsageMetrics', 'NetworkIncidents'],
  viewCount: 2,
  queryCount: 5,
  insightCount: 8,
  featuredOrder: 15,
  // Calling this loads the seeding function, insights and queries through content.ts, which
  // renames the seeding function to `seedDatabase`.
  loadContent: () => import('./content'),
})
