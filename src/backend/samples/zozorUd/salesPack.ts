/*
 * Describes the sample for the gallery and tells the app how to create its files and its stored
 * items. The descriptive part is plain data, while the two functions at the end load the seeding
 * code only when they are called, which keeps the generators out of the initial import.
 */
import { locateSample, type SamplePack } from '@/backend/samples/samplePack'
import {
  ZOZORUD_CONNECTION_ID,
  ZOZORUD_CSV_CONNECTION_ID,
  ZOZORUD_EXCEL_CONNECTION_ID,
  ZOZORUD_PACK_ID,
} from '@/shared/samples/zozorUdIds'

/**
 * The names and counts are written by hand and aren't derived from the content. Four tables and
 * three views match the schema, so a change there has to be repeated here, in the description as
 * well.
 */
export const SALES_DB_SAMPLE_PACK: SamplePack = {
  id: ZOZORUD_PACK_ID,
  slug: ZOZORUD_PACK_ID,
  connectionId: ZOZORUD_CONNECTION_ID,
  name: 'ZozorUD (Sample)',
  industry: 'B2B Software Quick-Start',
  tagline: 'B2B software orders, US & global customers, executive dashboard & Q4 forecast sheet.',
  description:
    'Tessarel Featured Quick-Start playground with 4 relational tables, 8 SQL queries, 12 insights (including 2 Wallboard-ready editorial Dashboards — Executive Command Center & Root-Cause/Geo Deep-Dive — Commercial Scorecard, Decomp Tree, Activity Calendar, US Maps & Pivot), a 2-sheet Q4 Forecast Worksheet, sample Northstar Brand Kit, and companion Excel/CSV files ready for Cross-Source Federation.',
  category: 'commerce-revenue',
  iconKey: 'sparkles',
  visualTags: ['SCORECARD', 'DECOMP', 'CALENDAR', 'MAP', 'PIVOT', 'SHEET'],
  tableNames: ['Customers', 'Products', 'Orders', 'OrderItems'],
  tableCount: 4,
  viewCount: 3,
  queryCount: 8,
  insightCount: 12,
  hasDashboard: true,
  hasWorksheet: true,
  featured: true,
  featuredOrder: 0,
  dbFileName: 'ZozorUD.sqlite',
  defaultInsightId: 'sample-ins-executive-dashboard',
  databaseName: 'ZozorUD',
  quickFiles: [
    {
      connectionId: ZOZORUD_EXCEL_CONNECTION_ID,
      alias: 'q4-targets',
      name: 'Q4_Targets.xlsx',
      type: 'excel',
      description: 'Multi-sheet Excel workbook with regional targets & quarterly budgets',
    },
    {
      connectionId: ZOZORUD_CSV_CONNECTION_ID,
      alias: 'regions-csv',
      name: 'regions.csv',
      type: 'csv',
      description: 'Lightweight CSV lookup table queried locally via DuckDB SQL',
    },
  ],
  ensureFiles: async (options) => {
    const { seedSampleWorkspace } = await import('./seedSampleWorkspace')
    seedSampleWorkspace(options)
  },
  // The pack passes itself to locateSample to get the connection. That works because the function
  // runs only after the constant has been set.
  seedFactoryItems: async (stores, { resetFactoryItems }) => {
    const { seedSampleSalesArtifacts } = await import('./factoryItems')
    await seedSampleSalesArtifacts(stores, locateSample(SALES_DB_SAMPLE_PACK), resetFactoryItems)
  },
}
