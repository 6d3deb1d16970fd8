/*
 * Bundles the CareBridge seeder, queries and insights into the one object that the pack loads on
 * demand.
 */
import type { PackContent } from '@/backend/samples/factoryItems'
import { seedCareBridgeDatabase } from './database'
import { CAREBRIDGE_INSIGHTS } from './insights'
import { queries } from './queries'

export const content: PackContent = {
  seedDatabase: seedCareBridgeDatabase,
  savedQueries: Object.values(queries),
  insights: CAREBRIDGE_INSIGHTS,
}
