import type { PackContent } from '@/backend/samples/factoryItems'
import { seedSignalMeshDatabase } from './database'
import { TELECOM_INSIGHTS } from './insights'
import { queries } from './queries'

export const content: PackContent = {
  seedDatabase: seedSignalMeshDatabase,
  savedQueries: Object.values(queries),
  insights: TELECOM_INSIGHTS,
}
