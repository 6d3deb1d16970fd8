import type { PackContent } from '@/backend/samples/factoryItems'
import { seedFreightPulseDb } from './database'
import { FREIGHTPULSE_INSIGHTS } from './insights'
import { FREIGHTPULSE_QUERIES } from './queries'

export const content: PackContent = {
  seedDatabase: seedFreightPulseDb,
  savedQueries: Object.values(FREIGHTPULSE_QUERIES),
  insights: FREIGHTPULSE_INSIGHTS,
}
