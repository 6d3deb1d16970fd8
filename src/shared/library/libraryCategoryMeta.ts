/*
 * Answers what the interface needs to know about a library category: its names, its sort
 * strategies, its default density and whether it holds schema objects. Two tables carry the facts,
 * one for wording and strategies, the other for the schema object kinds. The functions only look
 * things up there, so a new category mostly means new entries.
 */
import { plural } from '@/shared/counts'
import type { CreatableObjectKind } from '@/shared/sql/templates/creatableObjectKind'
import type { LibraryViewCategory } from './libraryCategory'

export type LibraryViewDensity = 'cards' | 'compact'

interface LibraryCategoryMeta {
  label: string
  /** For where the label is too long. */
  shortLabel?: string
  /** The unit of a count of one. */
  singularLabel: string
  /**
   * The ways to sort its items into computed groups, with their labels. The first is the default. An id means something
   * in its category only.
   */
  smartStrategies: Record<string, string>
}

/**
 * The Record type demands an entry for each view category, which is why the lookups below need no
 * check for a missing one.
 */
const LIBRARY_CATEGORY_META: Readonly<Record<LibraryViewCategory, LibraryCategoryMeta>> = {
  favorites: {
    label: 'Favorites',
    singularLabel: 'Favorite',
    smartStrategies: { category: 'By Category' },
  },
  insights: {
    label: 'Vuzuveru',
    singularLabel: 'Insight',
    smartStrategies: { visual_family: 'Visual Family', source: 'Data Source', recency: 'Recency' },
  },
  worksheets: {
    label: 'Worksheets',
    singularLabel: 'Worksheet',
    smartStrategies: { model_type: 'Model Type', source: 'Data Source', recency: 'Recency' },
  },
  savedQueries: {
    label: 'Saved Queries',
    shortLabel: 'Queries',
    singularLabel: 'Saved Query',
    smartStrategies: {
      intent: 'Intent & Safety',
      mode: 'Editor Mode',
      table: 'Referenced Table',
      recency: 'Recency',
    },
  },
  tables: {
    label: 'Tables',
    singularLabel: 'Table',
    smartStrategies: {
      auto: 'Auto (Smart)',
      domain: 'Domain',
      schema: 'Schema',
      size: 'Size Tier',
      connectivity: 'Connectivity',
    },
  },
  views: {
    label: 'Views',
    singularLabel: 'View',
    smartStrategies: { auto: 'Auto (Smart)', schema: 'Schema', prefix: 'Prefix' },
  },
  procedures: {
    label: 'Stored Procedures',
    shortLabel: 'Procedures',
    singularLabel: 'Stored Procedure',
    smartStrategies: { intent: 'Operation Intent', prefix: 'Entity Prefix', schema: 'Schema' },
  },
  functions: {
    label: 'Functions',
    singularLabel: 'Function',
    smartStrategies: { kind: 'Return Kind & Purpose', schema: 'Schema' },
  },
  triggers: {
    label: 'Triggers',
    singularLabel: 'Trigger',
    smartStrategies: { target: 'Target Table', purpose: 'Purpose', schema: 'Schema' },
  },
}

/** Of the connection's catalog. */
const SCHEMA_OBJECTS: Partial<Record<LibraryViewCategory, CreatableObjectKind>> = {
  tables: 'table',
  views: 'view',
  procedures: 'procedure',
  functions: 'function',
  triggers: 'trigger',
}

/**
 * Favorites and the categories of saved records have no entry and give undefined.
 */
export const categoryToCreatableKind = (category: LibraryViewCategory): CreatableObjectKind | undefined =>
  SCHEMA_OBJECTS[category]

/**
 * Membership in SCHEMA_OBJECTS is the test, so an entry added there also changes the default
 * density and isArtifactCategory.
 */
export const isSchemaObjectCategory = (category: LibraryViewCategory): boolean => category in SCHEMA_OBJECTS

/** Whether its items are records that the user saved. */
export const isArtifactCategory = (category: LibraryViewCategory): boolean =>
  category !== 'favorites' && !isSchemaObjectCategory(category)

export const getLibraryCategoryLabel = (category: LibraryViewCategory): string =>
  LIBRARY_CATEGORY_META[category].label

/**
 * Falls back to the full label: procedures gives "Procedures", tables gives "Tables".
 */
export const getLibraryShortLabel = (category: LibraryViewCategory): string =>
  LIBRARY_CATEGORY_META[category].shortLabel ?? getLibraryCategoryLabel(category)

/** What goes behind a count: "saved query", "stored procedures". */
export const getLibraryUnit = (category: LibraryViewCategory, count: number): string => {
  // The label serves as the plural form, so it has to read well behind a number once in lower
  // case.
  const { singularLabel, label } = LIBRARY_CATEGORY_META[category]
  return plural(count, singularLabel, label).toLowerCase()
}

export const getLibraryTabTitle = (category: LibraryViewCategory): string =>
  `${getLibraryCategoryLabel(category)} Library`

/**
 * Tables, views, routines and triggers start compact; favorites and saved records start as cards.
 */
export const getDefaultViewDensity = (category: LibraryViewCategory): LibraryViewDensity =>
  isSchemaObjectCategory(category) ? 'compact' : 'cards'

/**
 * Object.entries keeps the written order for ids like these, but would move integer-like ids to
 * the front and so change the default.
 */
export const getSmartStrategyOptions = (category: LibraryViewCategory) =>
  Object.entries(LIBRARY_CATEGORY_META[category].smartStrategies).map(([value, label]) => ({ value, label }))

/**
 * The first option is the default, such as "auto" for tables; the empty string covers a category
 * without strategies.
 */
export const getDefaultSmartStrategy = (category: LibraryViewCategory): string =>
  getSmartStrategyOptions(category)[0]?.value ?? ''
