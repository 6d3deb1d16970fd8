import type { BrandKitStore } from '@/backend/appearance/brandKitStore'
import type { SavedSandboxStore } from '@/backend/federation/savedSandboxStore'
import type { InsightStore } from '@/backend/insights/insightStore'
import type { SavedQueryStore } from '@/backend/queries/savedQueryStore'
import type { ItemStoreAccess } from '@/backend/stores/itemStoreAccess'
import type { RemoteWorksheetStore } from '@/backend/worksheets/worksheetThreads'
import type { VisualType } from '@/shared/insights/visualType'
import { makeWorksheet } from './kit/buildWorkbook'
import type { FactoryInsight } from './kit/insights'
import type { ModelWorkbook } from './kit/modelWorkbook'
import type { FactoryQuery } from './kit/queries'
import type { SeedDatabase } from './kit/sqliteFile'
import type { SampleConnection } from './samplePack'

/** Where the saved work of samples is kept. */
export interface FactoryItemStores {
  queries: ItemStoreAccess<SavedQueryStore>
  insights: ItemStoreAccess<InsightStore>
  worksheets: RemoteWorksheetStore
  brandKits: BrandKitStore
  sandboxes: SavedSandboxStore
}

/** A sample's rows, and the saved work that comes with them. Its ids are fixed: by them it is known again. */
export interface PackContent {
  seedDatabase: SeedDatabase
  queries: Record<string, FactoryQuery>
  insights: readonly FactoryInsight<VisualType>[]
  workbook?: ModelWorkbook
}

const dashboardsFirst = (insights: PackContent['insights']) =>
  insights.toSorted((a, b) => Number(b.visualType === 'dashboard') - Number(a.visualType === 'dashboard'))

/** Saves what the connection lacks, and leaves what the user has made of the rest. A reset saves it all anew. */
export const seedSamplePackArtifacts = async (
  stores: FactoryItemStores,
  connection: SampleConnection,
  { queries, insights, workbook, seedDatabase }: PackContent,
  resetFactoryItems: boolean,
): Promise<void> => {
  const { connectionId } = connection
  const due = <Item extends { id: string }>(items: readonly Item[], stored: { id: string }[]) =>
    items.filter((item) => resetFactoryItems || !stored.some(({ id }) => id === item.id))
  const inConnection = <Item>(item: Item) => ({ ...item, connectionId })

  await stores.queries.saveAll(
    due(Object.values(queries), await stores.queries.summarize(connectionId)).map(inConnection),
  )
  await stores.insights.saveAll(
    due(dashboardsFirst(insights), await stores.insights.summarize(connectionId)).map(inConnection),
  )
  for (const model of due(workbook ? [workbook] : [], await stores.worksheets.list(connectionId))) {
    await stores.worksheets.save(makeWorksheet(model, connection, seedDatabase), model.id)
  }
}
