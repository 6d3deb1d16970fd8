import type { PackContent } from '@/backend/samples/factoryItems'
import { seedCampusCoreDatabase } from './database'
import { CAMPUSCORE_INSIGHTS } from './insights'
import { CAMPUSCORE_QUERIES } from './queries'

export const content: PackContent = {
  seedDatabase: seedCampusCoreDatabase,
  savedQueries: Object.values(CAMPUSCORE_QUERIES),
  insights: CAMPUSCORE_INSIGHTS,
}
