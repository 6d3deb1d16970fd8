/*
 * Bundles the database seeder, the saved queries as an array and the insights into one PackContent
 * object.
 */
import type { PackContent } from '@/backend/samples/factoryItems'
import { seedCampusCoreDatabase } from './database'
import { CAMPUSCORE_INSIGHTS } from './insights'
import { queries } from './queries'

export const content: PackContent = {
  seedDatabase: seedCampusCoreDatabase,
  savedQueries: Object.values(queries),
  insights: CAMPUSCORE_INSIGHTS,
}
