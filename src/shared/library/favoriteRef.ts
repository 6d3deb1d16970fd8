const VALID_FAVORITE_KINDS = [
  'insight',
  'worksheet',
  'savedQuery',
  'table',
  'view',
  'procedure',
  'function',
  'trigger',
  'localFile',
] as const

export type FavoriteKind = (typeof VALID_FAVORITE_KINDS)[number]

export const isValidFavoriteKind = (value: unknown): value is FavoriteKind =>
  VALID_FAVORITE_KINDS.some((kind) => kind === value)

export interface FavoriteRef {
  kind: FavoriteKind
  /** The id of a saved item or a file connection; the full name of a schema object. */
  id: string
}

/** By connection id, in the order in which the items were starred. */
export type ExplorerFavoritesMap = Record<string, FavoriteRef[]>
