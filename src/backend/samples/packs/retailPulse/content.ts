import type { PackContent } from '@/backend/samples/factoryItems'
import { seedRetailDatabase } from './database'
import { RETAIL_INSIGHTS } from './insights'
import { RETAIL_QUERIES } from './queries'
import { RETAIL_WORKBOOK } from './workbook'

export const content: PackContent = {
  seedDatabase: seedRetailDatabase,
  savedQueries: Object.values(RETAIL_QUERIES),
  insights: RETAIL_INSIGHTS,
  workbook: RETAIL_WORKBOOK,
}
