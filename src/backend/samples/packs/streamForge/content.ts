import type { PackContent } from '@/backend/samples/factoryItems'
import { seedStreamForgeDatabase } from './database'
import { MEDIA_INSIGHTS } from './insights'
import { MEDIA_QUERIES } from './queries'

export const content: PackContent = {
  seedDatabase: seedStreamForgeDatabase,
  savedQueries: Object.values(MEDIA_QUERIES),
  insights: MEDIA_INSIGHTS,
}
