/*
 * Gathers the pack's seeder, queries, insights and workbook into one object; the queries lose
 * their keys and become a list.
 */
import type { PackContent } from '@/backend/samples/factoryItems'
import { seedForgeWorksDb } from './database'
import { FORGEWORKS_INSIGHTS } from './insights'
import { queries } from './queries'
import { FORGEWORKS_WORKBOOK } from './workbook'

export const content: PackContent = {
  seedDatabase: seedForgeWorksDb,
  savedQueries: Object.values(queries),
  insights: FORGEWORKS_INSIGHTS,
  workbook: FORGEWORKS_WORKBOOK,
}
