import { isRecord } from '@/shared/isRecord'
import { readMembers } from '@/shared/storedValues'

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

const isValidFavoriteKind = (value: unknown): value is FavoriteKind =>
  VALID_FAVORITE_KINDS.some((kind) => kind === value)

export interface FavoriteRef {
  kind: FavoriteKind
  /** The id of a saved item or a file connection; the full name of a schema object. */
  id: string
}

/** By connection id, in the order in which the items were starred. */
export type ExplorerFavoritesMap = Record<string, FavoriteRef[]>

/** The valid items of a stored list, each once. */
export const parseFavoriteRefs = (stored: unknown): FavoriteRef[] => {
  const refs = new Map<string, FavoriteRef>()
  for (const element of Array.isArray(stored) ? stored : []) {
    if (!isRecord(element)) continue
    const { kind, id } = element
    if (isValidFavoriteKind(kind) && typeof id === 'string' && id.trim())
      refs.set(`${kind}:${id}`, { kind, id })
  }
  return [...refs.values()]
}

/** Keeps what is valid, connection by connection. */
export const parseExplorerFavoritesMap = (stored: unknown): ExplorerFavoritesMap =>
  readMembers(stored, (raw, connectionId) => {
    const refs = parseFavoriteRefs(raw)
    return connectionId && refs.length > 0 ? refs : null
  })
