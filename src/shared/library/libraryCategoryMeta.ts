import { plural } from '@/shared/counts'
import type { CreatableObjectKind } from '@/shared/sql/templates/creatableObjectKind'
import type { LibraryViewCategory } from './libraryCategory'

export type LibraryViewDensity = 'cards' | 'compact'

/** A way to sort a category's items into computed groups. An id means something in its category only. */
interface SmartStrategyOption {
  id: string
  label: string
}

interface LibraryCategoryMeta {
  id: LibraryViewCategory
  label: string
  shortLabel: string
  /** The unit of a count of one. */
  singularLabel: string
  tabTitle: string
  /** Its items are objects of the connection's catalog. */
  isSchemaObject: boolean
  /** Its items are records that the user saved. */
  isArtifact: boolean
  defaultViewDensity: LibraryViewDensity
  defaultSmartStrategy: string
  smartStrategies: readonly SmartStrategyOption[]
}

const artifacts = { isSchemaObject: false, isArtifact: true, defaultViewDensity: 'cards' } as const
const schemaObjects = { isSchemaObject: true, isArtifact: false, defaultViewDensity: 'compact' } as const

const LIBRARY_CATEGORY_META: Readonly<Record<LibraryViewCategory, LibraryCategoryMeta>> = {
  favorites: {
    id: 'favorites',
    label: 'Favorites',
    shortLabel: 'Favorites',
    singularLabel: 'Favorite',
    tabTitle: 'Favorites Library',
    isSchemaObject: false,
    isArtifact: false,
    defaultViewDensity: 'cards',
    defaultSmartStrategy: 'category',
    smartStrategies: [{ id: 'category', label: 'By Category' }],
  },
  insights: {
    id: 'insights',
    label: 'Vuzuveru',
    shortLabel: 'Vuzuveru',
    singularLabel: 'Insight',
    tabTitle: 'Vuzuveru Library',
    ...artifacts,
    defaultSmartStrategy: 'visual_family',
    smartStrategies: [
      { id: 'visual_family', label: 'Visual Family' },
      { id: 'source', label: 'Data Source' },
      { id: 'recency', label: 'Recency' },
    ],
  },
  worksheets: {
    id: 'worksheets',
    label: 'Worksheets',
    shortLabel: 'Worksheets',
    singularLabel: 'Worksheet',
    tabTitle: 'Worksheets Library',
    ...artifacts,
    defaultSmartStrategy: 'model_type',
    smartStrategies: [
      { id: 'model_type', label: 'Model Type' },
      { id: 'source', label: 'Data Source' },
      { id: 'recency', label: 'Recency' },
    ],
  },
  savedQueries: {
    id: 'savedQueries',
    label: 'Saved Queries',
    shortLabel: 'Queries',
    singularLabel: 'Saved Query',
    tabTitle: 'Saved Queries Library',
    ...artifacts,
    defaultSmartStrategy: 'intent',
    smartStrategies: [
      { id: 'intent', label: 'Intent & Safety' },
      { id: 'mode', label: 'Editor Mode' },
      { id: 'table', label: 'Referenced Table' },
      { id: 'recency', label: 'Recency' },
    ],
  },
  tables: {
    id: 'tables',
    label: 'Tables',
    shortLabel: 'Tables',
    singularLabel: 'Table',
    tabTitle: 'Tables Library',
    ...schemaObjects,
    defaultSmartStrategy: 'auto',
    smartStrategies: [
      { id: 'auto', label: 'Auto (Smart)' },
      { id: 'domain', label: 'Domain' },
      { id: 'schema', label: 'Schema' },
      { id: 'size', label: 'Size Tier' },
      { id: 'connectivity', label: 'Connectivity' },
    ],
  },
  views: {
    id: 'views',
    label: 'Views',
    shortLabel: 'Views',
    singularLabel: 'View',
    tabTitle: 'Views Library',
    ...schemaObjects,
    defaultSmartStrategy: 'auto',
    smartStrategies: [
      { id: 'auto', label: 'Auto (Smart)' },
      { id: 'schema', label: 'Schema' },
      { id: 'prefix', label: 'Prefix' },
    ],
  },
  procedures: {
    id: 'procedures',
    label: 'Stored Procedures',
    shortLabel: 'Procedures',
    singularLabel: 'Stored Procedure',
    tabTitle: 'Stored Procedures Library',
    ...schemaObjects,
    defaultSmartStrategy: 'intent',
    smartStrategies: [
      { id: 'intent', label: 'Operation Intent' },
      { id: 'prefix', label: 'Entity Prefix' },
      { id: 'schema', label: 'Schema' },
    ],
  },
  functions: {
    id: 'functions',
    label: 'Functions',
    shortLabel: 'Functions',
    singularLabel: 'Function',
    tabTitle: 'Functions Library',
    ...schemaObjects,
    defaultSmartStrategy: 'kind',
    smartStrategies: [
      { id: 'kind', label: 'Return Kind & Purpose' },
      { id: 'schema', label: 'Schema' },
    ],
  },
  triggers: {
    id: 'triggers',
    label: 'Triggers',
    shortLabel: 'Triggers',
    singularLabel: 'Trigger',
    tabTitle: 'Triggers Library',
    ...schemaObjects,
    defaultSmartStrategy: 'target',
    smartStrategies: [
      { id: 'target', label: 'Target Table' },
      { id: 'purpose', label: 'Purpose' },
      { id: 'schema', label: 'Schema' },
    ],
  },
}

export const isSchemaObjectCategory = (category: LibraryViewCategory): boolean =>
  LIBRARY_CATEGORY_META[category].isSchemaObject

export const isArtifactCategory = (category: LibraryViewCategory): boolean =>
  LIBRARY_CATEGORY_META[category].isArtifact

export const getLibraryCategoryLabel = (category: LibraryViewCategory): string =>
  LIBRARY_CATEGORY_META[category].label

export const getLibraryShortLabel = (category: LibraryViewCategory): string =>
  LIBRARY_CATEGORY_META[category].shortLabel

/** What goes behind a count: "saved query", "stored procedures". */
export const getLibraryUnit = (category: LibraryViewCategory, count: number): string => {
  const { singularLabel, label } = LIBRARY_CATEGORY_META[category]
  return plural(count, singularLabel, label).toLowerCase()
}

export const getLibraryTabTitle = (category: LibraryViewCategory): string =>
  LIBRARY_CATEGORY_META[category].tabTitle

export const getDefaultViewDensity = (category: LibraryViewCategory): LibraryViewDensity =>
  LIBRARY_CATEGORY_META[category].defaultViewDensity

export const getDefaultSmartStrategy = (category: LibraryViewCategory): string =>
  LIBRARY_CATEGORY_META[category].defaultSmartStrategy

export const getSmartStrategyOptions = (category: LibraryViewCategory): readonly SmartStrategyOption[] =>
  LIBRARY_CATEGORY_META[category].smartStrategies

const CREATABLE_KINDS: Partial<Record<LibraryViewCategory, CreatableObjectKind>> = {
  tables: 'table',
  views: 'view',
  procedures: 'procedure',
  functions: 'function',
  triggers: 'trigger',
}

export const categoryToCreatableKind = (category: LibraryViewCategory): CreatableObjectKind | undefined =>
  CREATABLE_KINDS[category]
