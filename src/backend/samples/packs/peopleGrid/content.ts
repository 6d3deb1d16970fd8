import type { PackContent } from '@/backend/samples/factoryItems'
import { seedPeopleGridDatabase } from './database'
import { PEOPLEGRID_INSIGHTS } from './insights'
import { PEOPLEGRID_QUERIES } from './queries'
import { PEOPLEGRID_WORKBOOK } from './workbook'

export const content: PackContent = {
  seedDatabase: seedPeopleGridDatabase,
  savedQueries: Object.values(PEOPLEGRID_QUERIES),
  insights: PEOPLEGRID_INSIGHTS,
  workbook: PEOPLEGRID_WORKBOOK,
}
