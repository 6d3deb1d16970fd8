/*
 * Gathers the seeder, saved queries, insights and workbook into the one object a pack loads,
 * passing the queries on without their keys.
 */
import type { PackContent } from '@/backend/samples/factoryItems'
import { seedPeopleGridDatabase } from './database'
import { PEOPLEGRID_INSIGHTS } from './insights'
import { queries } from './queries'
import { PEOPLEGRID_WORKBOOK } from './workbook'

export const content: PackContent = {
  seedDatabase: seedPeopleGridDatabase,
  savedQueries: Object.values(queries),
  insights: PEOPLEGRID_INSIGHTS,
  workbook: PEOPLEGRID_WORKBOOK,
}
