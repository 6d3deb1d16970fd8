/*
 * Gathers what the pack offers into one object: the database seeder, the insights, the workbook
 * and the saved queries, whose keyed record becomes a list.
 */
import type { PackContent } from '@/backend/samples/factoryItems'
import { seedShieldPointDatabase } from './database'
import { SHIELDPOINT_INSIGHTS } from './insights'
import { queries } from './queries'
import { SHIELDPOINT_WORKBOOK } from './workbook'

export const content: PackContent = {
  seedDatabase: seedShieldPointDatabase,
  savedQueries: Object.values(queries),
  insights: SHIELDPOINT_INSIGHTS,
  workbook: SHIELDPOINT_WORKBOOK,
}
