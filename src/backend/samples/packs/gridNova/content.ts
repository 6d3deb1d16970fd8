import type { PackContent } from '@/backend/samples/factoryItems'
import { seedGridNovaDatabase } from './database'
import { GRIDNOVA_INSIGHTS } from './insights'
import { GRIDNOVA_QUERIES } from './queries'

export const content: PackContent = {
  seedDatabase: seedGridNovaDatabase,
  savedQueries: Object.values(GRIDNOVA_QUERIES),
  insights: GRIDNOVA_INSIGHTS,
}
