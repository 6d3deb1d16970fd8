import type { PackContent } from '@/backend/samples/factoryItems'
import { seedHarborStayDatabase } from './database'
import { HOSPITALITY_INSIGHTS } from './insights'
import { HOSPITALITY_QUERIES } from './queries'
import { HOSPITALITY_WORKBOOK } from './workbook'

export const content: PackContent = {
  seedDatabase: seedHarborStayDatabase,
  savedQueries: Object.values(HOSPITALITY_QUERIES),
  insights: HOSPITALITY_INSIGHTS,
  workbook: HOSPITALITY_WORKBOOK,
}
