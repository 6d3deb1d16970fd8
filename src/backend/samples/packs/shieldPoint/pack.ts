/*
 * Describes the insurance sample as plain data and hands it to `defineGeneratedPack`. The content
 * sits behind a function, so reading the description does not load it.
 */
import { defineGeneratedPack } from '@/backend/samples/generatedPack'
import { SHIELDPOINT_SLUG } from '@/backend/samples/packs/slugs'

export const SHIELDPOINT_INSURANCE_PACK = defineGeneratedPack({
  slug: SHIELDPOINT_SLUG,
  name: 'ShieldPoint Insurance',
  industry: 'Insurance & Claims',
  tagline: 'Policy underwriting, US catastrophe claim heatmap, loss ratios & severity forensics.',
  description:
    'Property & casualty insurance dataset with 5 relational tables (~3,676 rows), 2 views, Visual Brackwell joins, Underwriting & Claims Scorecard, US claim density heatmap, PolicyLine × CauseOfLoss pivot, daily storm intake calendar, 2-level severity decomposition tree, two executive dashboards, and an Actuarial Reserve Model worksheet.',
  category: 'finance-risk-people',
  iconKey: 'shield-check',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'MAP', 'PIVOT', 'SHEET', 'WIZARD'],
  tableNames: ['Agents', 'Policyholders', 'Policies', 'Claims', 'ClaimAdjustments'],
  viewCount: 2,
  queryCount: 5,
  insightCount: 11,
  featuredOrder: 5,
  // The dynamic import runs only when this function is called. A static import at the top would
  // load the content together with the description.
  loadContent: () => import('./content'),
})
