/*
 * Bundles the GridNova seeding function and saved queries into the object the pack imports on
 * demand.
 */
import type { PackContent } from '@/backend/samples/factoryItems'
import { seedGridNovaDatabase } from './database'
import { GRIDNOVA_INSIGHTS } from './insights'
import { queries } from './queries'

export const content: PackContent = {
  seedDatabase: seedGridNovaDatabase,
  savedQueries: Object.values(queries),
  insights: GRIDNOVA_INSIGHTS,
}
