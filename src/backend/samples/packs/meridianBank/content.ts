import type { PackContent } from '@/backend/samples/factoryItems'
import { seedMeridianBankDatabase } from './database'
import { MERIDIAN_INSIGHTS } from './insights'
import { MERIDIAN_QUERIES } from './queries'
import { MERIDIAN_WORKBOOK } from './workbook'

export const content: PackContent = {
  seedDatabase: seedMeridianBankDatabase,
  savedQueries: Object.values(MERIDIAN_QUERIES),
  insights: MERIDIAN_INSIGHTS,
  workbook: MERIDIAN_WORKBOOK,
}
