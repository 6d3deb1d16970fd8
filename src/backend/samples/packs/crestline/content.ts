/*
 * Gathers the seed function, queries, insights and workbook into one PackContent, turning the
 * keyed queries into a plain list.
 */
import type { PackContent } from '@/backend/samples/factoryItems'
import { seedCrestlineDb } from './database'
import { CRESTLINE_INSIGHTS } from './insights'
import { queries } from './queries'
import { CRESTLINE_WORKBOOK } from './workbook'

export const content: PackContent = {
  seedDatabase: seedCrestlineDb,
  savedQueries: Object.values(queries),
  insights: CRESTLINE_INSIGHTS,
  workbook: CRESTLINE_WORKBOOK,
}
