import type { PackContent } from '@/backend/samples/factoryItems'
import { seedSaasDatabase } from './database'
import { SAAS_INSIGHTS } from './insights'
import { queries } from './queries'
import { SAAS_WORKBOOK } from './workbook'

export const content: PackContent = {
  seedDatabase: seedSaasDatabase,
  savedQueries: Object.values(queries),
  insights: SAAS_INSIGHTS,
  workbook: SAAS_WORKBOOK,
}
