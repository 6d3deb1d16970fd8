/*
 * Gathers the freight pack's database seeder, saved queries and insights into one object, turning
 * the keyed queries into a plain list.
 */
import type { PackContent } from '@/backend/samples/factoryItems'
import { seedFreightPulseDb } from './database'
import { FREIGHTPULSE_INSIGHTS } from './insights'
import { queries } from './queries'

export const content: PackContent = {
  seedDatabase: seedFreightPulseDb,
  savedQueries: Object.values(queries),
  insights: FREIGHTPULSE_INSIGHTS,
}
