/*
 * Describes the GridNova pack for listing and defers its content to a separate import.
 */
import { defineGeneratedPack } from '@/backend/samples/generatedPack'
import { GRIDNOVA_SLUG } from '@/backend/samples/packs/slugs'

/**
 * The counts repeat what other modules define: two views, five queries, 11 insights, and row
 * totals such as 52 plants and 830 outages in the description. Change them together.
 */
export const GRIDNOVA_ENERGY_PACK = defineGeneratedPack({
  slug: GRIDNOVA_SLUG,
  name: 'GridNova Energy',
  industry: 'Energy, Utilities & Renewables',
  tagline: 'Grid reliability scorecard, renewable & thermal generation trees, US plant map & peak load.',
  description:
    'Utility operations and renewables dataset featuring 8 US grid zones, 52 geo-located power plants (Solar, Wind, Hydro, Natural Gas, Nuclear), 120 substations, 3,050 daily generation logs (2024–2026), and 830 outage events.',
  category: 'health-energy-education',
  iconKey: 'zap',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'MAP', 'WIZARD'],
  tableNames: ['GridZones', 'PowerPlants', 'Substations', 'DailyGeneration', 'OutageEvents'],
  viewCount: 2,
  queryCount: 5,
  insightCount: 11,
  featuredOrder: 11,
  // Calling this loads the seeder, queries and insights.
  loadContent: () => import('./content'),
})
