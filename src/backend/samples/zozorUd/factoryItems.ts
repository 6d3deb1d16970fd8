/*
 * Fills the app's stores with what belongs to the sample: queries, insights, a workbook, a brand
 * kit and a federated query. The common pack seeding runs first, since the upgrade step after it
 * reads the stored insights back and replaces outdated parts. The brand kit and the federation
 * come last as extras whose errors are swallowed, whereas an error in the earlier steps reaches
 * the caller. What a user has made or changed is respected by checks before the writes of the
 * extras.
 */
import type { BrandKitStore } from '@/backend/appearance/brandKitStore'
import { type FactoryItemStores, seedSamplePackArtifacts } from '@/backend/samples/factoryItems'
import type { SampleConnection } from '@/backend/samples/samplePack'
import { makeFederationConnectionId } from '@/shared/federation/federationConnectionId'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import {
  FIRST_DEMO_JOIN_SQL,
  SAMPLE_FEDERATION_SANDBOX_ID,
  ZOZORUD_DEMO_JOIN_SQL,
  ZOZORUD_DEMO_SOURCES,
} from '@/shared/samples/zozorUdDemo'
import { seedSalesDatabase } from './createSalesSqlite'
import { PRODUCT_FORECAST } from './forecastWorkbook'
import { SAMPLE_INSIGHTS } from './sampleInsights'
import { queries } from './sampleSavedQueries'
import { findUpgrade } from './upgradeInsight'

const NORTHSTAR_SAMPLE_LOGO_SVG = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64" width="64" height="64">
  <rect x="4" y="4" width="56" height="56" rx="14" fill="#0F2A4A"/>
  <path d="M32 13 37.2 26.8 51 32 37.2 37.2 32 51 26.8 37.2 13 32 26.8 26.8Z" fill="#C8922A"/>
  <circle cx="32" cy="32" r="4.5" fill="#F8FAFC"/>
</svg>`

/** For those who have no kit of their own; it isn't switched on. */
const ensureSampleSalesBrandKit = (brandKits: BrandKitStore): void => {
  if (brandKits.listProfiles().length > 0) return
  // The logo has to be imported first, because the profile refers to it by the asset id that the
  // import returns.
  const logo = brandKits.importLogoFromBuffer(Buffer.from(NORTHSTAR_SAMPLE_LOGO_SVG))
  brandKits.saveProfile({
    name: 'Northstar Software (Sample)',
    logoAssetId: logo.assetId,
    primaryHex: '#0F2A4A',
    accentHex: '#C8922A',
    footerNote: 'Northstar Software · Q4 Board Review · Confidential',
    showInPresentMode: true,
    stampExports: true,
    hideTessarelWatermark: true,
  })
}

const SAMPLE_FEDERATION_QUERY_ID = 'sample-salesdb-federated-revenue-vs-targets'

/**
 * Here queries is the store from the parameter, which hides the imported list of the same name.
 */
const ensureSampleSalesFederationSandbox = async ({
  sandboxes,
  queries,
}: FactoryItemStores): Promise<void> => {
  // A sandbox that exists is left as it is, so changes to it survive the next opening.
  if (!sandboxes.get(SAMPLE_FEDERATION_SANDBOX_ID)) {
    sandboxes.save({
      id: SAMPLE_FEDERATION_SANDBOX_ID,
      name: 'ZozorUD + Q4 Targets + Regions (Sample)',
      description:
        'Joins ZozorUD.sqlite (Orders), Q4_Targets.xlsx (RegionalTargets), and regions.csv in local DuckDB.',
      isSample: true,
      sources: ZOZORUD_DEMO_SOURCES,
    })
  }
  const stored = await queries.get(SAMPLE_FEDERATION_QUERY_ID)
  // The query is written only if it is missing or still has the first demo's SQL. Any other text,
  // be it the user's or the present demo's, stays.
  if (stored && stored.sql !== FIRST_DEMO_JOIN_SQL) return
  await queries.save({
    id: SAMPLE_FEDERATION_QUERY_ID,
    connectionId: makeFederationConnectionId(SAMPLE_FEDERATION_SANDBOX_ID),
    name: 'ZozorUD Revenue vs Q4 Targets (Federated)',
    kind: 'sql',
    preferredMode: 'sql',
    sql: ZOZORUD_DEMO_JOIN_SQL,
  })
}

/** If an extra fails, the sample opens without it. The next opening tries again. */
const seedExtra = async (seed: () => void | Promise<void>): Promise<void> => {
  try {
    // Without the await, a rejected promise would escape the catch.
    await seed()
  } catch {}
}

export const seedSampleSalesArtifacts = async (
  stores: FactoryItemStores,
  connection: SampleConnection,
  resetFactoryItems: boolean,
): Promise<void> => {
  const items = {
    seedDatabase: seedSalesDatabase,
    queries,
    insights: Object.values(SAMPLE_INSIGHTS),
    workbook: PRODUCT_FORECAST,
  }
  await seedSamplePackArtifacts(stores, connection, items, resetFactoryItems)
  // Only insights with these ids are loaded in full and considered for an upgrade; the user's own
  // on the same connection are passed over.
  const factoryIds: string[] = items.insights.map(({ id }) => id)
  const listed = await stores.insights.summarize(connection.connectionId)
  const upgraded: InsightRecord[] = []
  for (const { id } of listed.filter((insight) => factoryIds.includes(insight.id))) {
    const stored = await stores.insights.get(id)
    const upgrade = stored && findUpgrade(stored)
    // The upgrade's fields win over the stored ones, and the fields it doesn't mention keep their
    // stored values.
    if (upgrade) upgraded.push({ ...stored, ...upgrade })
  }
  await stores.insights.saveAll(upgraded)
  await seedExtra(() => ensureSampleSalesBrandKit(stores.brandKits))
  await seedExtra(() => ensureSampleSalesFederationSandbox(stores))
}
