/*
 * Registers the catalogue entry for the CareBridge sample, with its descriptive metadata and a
 * loader for the content.
 */
import { defineGeneratedPack } from '@/backend/samples/generatedPack'
import { CAREBRIDGE_SLUG } from '@/backend/samples/packs/slugs'

/**
 * The counts are literals: two views, five queries and eleven insights have to be updated by hand
 * when the schema, queries or insights change, as do the row figures in the description.
 */
export const CAREBRIDGE_HEALTH_PACK = defineGeneratedPack({
  slug: CAREBRIDGE_SLUG,
  name: 'CareBridge Health',
  industry: 'Healthcare & Clinical Ops',
  tagline:
    'Clinical quality scorecard, hospital cost trees, US state volume & flu-season admission patterns.',
  description:
    'Multi-hospital clinical operations workspace with 28 US facilities, 8 departments, 120 providers, 820 synthetic patients, and 3,280 daily encounters (2024–2026) tracking length of stay, clinical charges, and 30-day readmissions.',
  category: 'health-energy-education',
  iconKey: 'heart-pulse',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'MAP', 'WIZARD'],
  tableNames: ['Facilities', 'Departments', 'Providers', 'Patients', 'Encounters'],
  viewCount: 2,
  queryCount: 5,
  insightCount: 11,
  featuredOrder: 10,
  loadContent: () => import('./content'),
})
