import type { PackContent } from '@/backend/samples/factoryItems'
import { seedSignalMeshDatabase } from './database'
import { TELECOM_INSIGHTS } from './insights'
import { TELECOM_QUERIES } from './queries'

export const content: PackContent = {
  seedDatabase: seedSignalMeshDatabase,
  savedQueries: Object.values(TELECOM_QUERIES),
  insights: TELECOM_INSIGHTS,
}
