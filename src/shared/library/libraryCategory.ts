/**
 * Defines the library's categories once and derives the types and runtime guards from the same
 * lists, so that they can't drift apart.
 */
const LIBRARY_CATEGORIES = [
  'insights',
  'worksheets',
  'savedQueries',
  'tables',
  'views',
  'procedures',
  'functions',
  'triggers',
] as const

/** The categories whose items can be put into groups. */
export type LibraryCategory = (typeof LIBRARY_CATEGORIES)[number]

/**
 * Favorites can be viewed but isn't a LibraryCategory, so assignments and groups can't name it.
 */
export const LIBRARY_VIEW_CATEGORIES = ['favorites', ...LIBRARY_CATEGORIES] as const

export type LibraryViewCategory = (typeof LIBRARY_VIEW_CATEGORIES)[number]

export const isLibraryCategory = (value: unknown): value is LibraryCategory =>
  LIBRARY_CATEGORIES.some((category) => category === value)

export const isLibraryViewCategory = (value: unknown): value is LibraryViewCategory =>
  value === 'favorites' || isLibraryCategory(value)

export const ROUTINE_CATEGORIES = ['procedures', 'functions', 'triggers'] as const
