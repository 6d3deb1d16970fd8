/*
 * Gathers this sample's parts into the one object that describes its content; the queries, kept by
 * name elsewhere, become a plain list here.
 */
import type { PackContent } from '@/backend/samples/factoryItems'
import { seedMarketingDatabase } from './database'
import { MARKETING_INSIGHTS } from './insights'
import { queries } from './queries'
import { MARKETING_WORKBOOK } from './workbook'

export const content: PackContent = {
  seedDatabase: seedMarketingDatabase,
  savedQueries: Object.values(queries),
  insights: MARKETING_INSIGHTS,
  workbook: MARKETING_WORKBOOK,
}
