/*
 * Bundles the retail pack's seeding function, saved queries, insights and workbook into one
 * object.
 */
import type { PackContent } from '@/backend/samples/factoryItems'
import { seedRetailDatabase } from './database'
import { RETAIL_INSIGHTS } from './insights'
import { queries } from './queries'
import { RETAIL_WORKBOOK } from './workbook'

/**
 * Saved queries are handed over as a plain list; their keys serve only for lookups in code.
 */
export const content: PackContent = {
  seedDatabase: seedRetailDatabase,
  savedQueries: Object.values(queries),
  insights: RETAIL_INSIGHTS,
  workbook: RETAIL_WORKBOOK,
}
