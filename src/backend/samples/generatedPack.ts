import type { PackContent } from './factoryItems'
import { itemIdsOf } from './kit/itemIds'
import { isDueForSeeding, seedSqliteAtomic } from './kit/sqliteFile'
import { getSamplePackSqlitePath, locateSample, type SamplePack, type SamplePackCard } from './samplePack'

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
  /** A file of a lower version is generated again, unless the user has changed it. */
  schemaVersion: number
  /** Only the card is needed until the pack is opened. */
  loadContent: () => Promise<{ content: PackContent }>
}

/** A sample company whose whole database is generated from a seed. */
export const defineGeneratedPack = ({ schemaVersion, loadContent, ...options }: PackOptions): SamplePack => {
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
      const { content } = await loadContent()
      const path = getSamplePackSqlitePath(card)
      if (force || isDueForSeeding(path, schemaVersion))
        seedSqliteAtomic(path, content.seedDatabase, schemaVersion)
    },
    seedFactoryItems: async (stores, { resetFactoryItems }) => {
      const [{ content }, { seedSamplePackArtifacts }] = await Promise.all([
        loadContent(),
        import('./factoryItems'),
      ])
      await seedSamplePackArtifacts(stores, locateSample(card), content, resetFactoryItems)
    },
  }
}
