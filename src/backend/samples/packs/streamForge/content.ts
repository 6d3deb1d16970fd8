/*
 * Bundles the seeder, the saved queries as a plain list, and the insights into one pack content.
 */
import type { PackContent } from '@/backend/samples/factoryItems'
import { seedStreamForgeDatabase } from './database'
import { MEDIA_INSIGHTS } from './insights'
import { queries } from './queries'

export const content: PackContent = {
  seedDatabase: seedStreamForgeDatabase,
  savedQueries: Object.values(queries),
  insights: MEDIA_INSIGHTS,
}
