import type { PackContent } from '@/backend/samples/factoryItems'
import { seedCareBridgeDatabase } from './database'
import { CAREBRIDGE_INSIGHTS } from './insights'
import { CAREBRIDGE_QUERIES } from './queries'

export const content: PackContent = {
  seedDatabase: seedCareBridgeDatabase,
  savedQueries: Object.values(CAREBRIDGE_QUERIES),
  insights: CAREBRIDGE_INSIGHTS,
}
