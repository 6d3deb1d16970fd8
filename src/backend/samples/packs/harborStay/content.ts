/*
 * Gathers the hotel sample's seeder, saved queries, insights and workbook into one PackContent;
 * the query record is flattened to a list.
 */
import type { PackContent } from '@/backend/samples/factoryItems'
import { seedHarborStayDatabase } from './database'
import { HOSPITALITY_INSIGHTS } from './insights'
import { queries } from './queries'
import { HOSPITALITY_WORKBOOK } from './workbook'

export const content: PackContent = {
  seedDatabase: seedHarborStayDatabase,
  savedQueries: Object.values(queries),
  insights: HOSPITALITY_INSIGHTS,
  workbook: HOSPITALITY_WORKBOOK,
}
