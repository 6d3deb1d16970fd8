/*
 * Declares the catalogue entry of the manufacturing pack: its texts, tags and item counts,
 * available without loading the content itself. The counts are typed by hand, so adding a query,
 * view or insight means changing them here too.
 */
import { defineGeneratedPack } from '@/backend/samples/generatedPack'
import { MFG_SLUG } from '@/backend/samples/packs/slugs'

export const FORGEWORKS_PACK = defineGeneratedPack({
  slug: MFG_SLUG,
  name: 'ForgeWorks Mfg',
  industry: 'Manufacturing & Quality',
  tagline: 'Global plant OEE trends, shift scrap variance & defect root-cause analysis.',
  description:
    'Flagship industrial manufacturing pack with 16 global plants, 48 production lines, 30 suppliers, 2,400 daily runs (2024–2026), 1,700 quality inspections, world bubble map, Decomp scrap tree, and a 2-sheet OEE & Scrap Reduction Worksheet.',
  category: 'operations-property',
  iconKey: 'factory',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'MAP', 'PIVOT', 'SHEET', 'WIZARD'],
  tableNames: ['Plants', 'ProductionLines', 'Suppliers', 'ProductionRuns', 'QualityInspections'],
  viewCount: 2,
  queryCount: 4,
  insightCount: 8,
  featured: true,
  featuredOrder: 2,
  // The dynamic import defers the content module until this function is called.
  loadContent: () => import('./content'),
})
