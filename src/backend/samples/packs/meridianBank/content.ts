/*
 * Gathers the bank sample's seeder, saved queries, insights and workbook into one PackContent,
 * flattening the query record to a list.
 */
import type { PackContent } from '@/backend/samples/factoryItems'
import { seedMeridianBankDatabase } from './database'
import { MERIDIAN_INSIGHTS } from './insights'
import { queries } from './queries'
import { MERIDIAN_WORKBOOK } from './workbook'

export const content: PackContent = {
  seedDatabase: seedMeridianBankDatabase,
  savedQueries: Object.values(queries),
  insights: MERIDIAN_INSIGHTS,
  workbook: MERIDIAN_WORKBOOK,
}
