import type { PackContent } from './factoryItems'
import { itemIdsOf } from './kit/itemIds'
import { isDueForSeeding, seedSqliteAtomic } from './kit/sqliteFile'
import { getSamplePackSqlitePath, locateSample, type SamplePack, type SamplePackCard } from './samplePack'

/** A file of a lower version is generated again, unless the user has changed it. */
const SCHEMA_VERSION = 2

interface PackOptions
  extends Omit<
    SamplePackCard,
    | 'id'
    | 'connectionId'
    | 'dbFileName'
    | 'tableCount'
    | 'hasDashboard'
    | 'hasWorksheet'
    | 'featured'
    | 'defaultInsightId'
  > {
  featured?: true
  /** Only the card is needed until the pack is opened. */
  loadContent: () => Promise<PackContent>
}

/** A sample company whose whole database is generated from a seed. */
export const defineGeneratedPack = ({ loadContent, ...options }: PackOptions): SamplePack => {
  const { slug, name, tableNames, visualTags } = options
  const card: SamplePackCard = {
    featured: false,
    ...options,
    id: slug,
    connectionId: `sample-${slug}-sqlite`,
    dbFileName: `${slug}.sqlite`,
    tableCount: tableNames.length,
    hasDashboard: true,
    hasWorksheet: visualTags.includes('SHEET'),
    defaultInsightId: itemIdsOf(slug).insight('dashboard'),
  }
  return {
    ...card,
    databaseName: name,
    quickFiles: [],
    ensureFiles: async ({ force }) => {
      const { seedDatabase } = await loadContent()
      const path = getSamplePackSqlitePath(card)
      if (force || isDueForSeeding(path, SCHEMA_VERSION)) seedSqliteAtomic(path, seedDatabase, SCHEMA_VERSION)
    },
    seedFactoryItems: async (stores, { resetFactoryItems }) => {
      const [content, { seedSamplePackArtifacts }] = await Promise.all([
        loadContent(),
        import('./factoryItems'),
      ])
      await seedSamplePackArtifacts(stores, locateSample(card), content, resetFactoryItems)
    },
  }
}
