import type { PackContent } from '@/backend/samples/factoryItems'
import { seedCrestlineDb } from './database'
import { CRESTLINE_INSIGHTS } from './insights'
import { CRESTLINE_QUERIES } from './queries'
import { CRESTLINE_WORKBOOK } from './workbook'

export const content: PackContent = {
  seedDatabase: seedCrestlineDb,
  savedQueries: Object.values(CRESTLINE_QUERIES),
  insights: CRESTLINE_INSIGHTS,
  workbook: CRESTLINE_WORKBOOK,
}
