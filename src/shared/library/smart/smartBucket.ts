import { groupBy } from '@/shared/groupBy'
import { compareNames } from '@/shared/library/compareNames'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import {
  LIBRARY_GROUP_COLOR_TOKENS,
  type LibraryGroupColorToken,
  type LibraryGroupIconKey,
} from '@/shared/library/libraryGroup'

/** A computed group. */
export interface SmartBucket<Item> {
  /** Stays the same as long as the label does, so that a collapsed or chosen group survives a search. */
  id: string
  label: string
  subtitle?: string
  colorToken: LibraryGroupColorToken
  icon: LibraryGroupIconKey
  items: Item[]
}

/** A bucket without a colour of its own gets one by its place in the list. */
export type BucketLook = Pick<SmartBucket<never>, 'label' | 'subtitle' | 'icon'> & {
  colorToken?: LibraryGroupColorToken
}

export type BucketDraft<Item> = BucketLook & { items: Item[] }

export const pickColorToken = (index: number): LibraryGroupColorToken =>
  LIBRARY_GROUP_COLOR_TOKENS[index % LIBRARY_GROUP_COLOR_TOKENS.length] ?? 'series1'

const slugify = (label: string): string =>
  label
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, '-')
    .replace(/^-|-$/g, '') || 'other'

/**
 * By the wanted one of the category's strategies, or else by its first. Leaves out empty buckets. Labels that differ only
 * in case or punctuation are numbered in their ids.
 */
export const makeBuckets = <Item>(
  category: LibraryCategory,
  wanted: string | undefined,
  strategies: Record<string, () => BucketDraft<Item>[]>,
): SmartBucket<Item>[] => {
  const entries = Object.entries(strategies)
  const [strategy, draw] = entries.find(([id]) => id === wanted) ?? entries[0] ?? ['', () => []]
  const uses = new Map<string, number>()
  return draw()
    .filter(({ items }) => items.length > 0)
    .map((draft, index) => {
      const slug = slugify(draft.label)
      const use = (uses.get(slug) ?? 0) + 1
      uses.set(slug, use)
      return {
        ...draft,
        id: `smart:${category}:${strategy}:${slug}${use > 1 ? `:${use}` : ''}`,
        colorToken: draft.colorToken ?? pickColorToken(index),
      }
    })
}

/** One draft for each look, in the order of `looks`. */
export const sortInto = <Item, Kind extends string>(
  looks: Record<Kind, BucketLook>,
  items: readonly Item[],
  kindOf: (item: Item) => NoInfer<Kind>,
): BucketDraft<Item>[] => {
  const groups = groupBy<Item, string>(items, kindOf)
  return Object.entries<BucketLook>(looks).map(([kind, look]) => ({ ...look, items: groups.get(kind) ?? [] }))
}

/** One draft for each key, the largest first, then by name. The items without a key come last, as `rest`. */
export const sortByKey = <Item>(
  items: readonly Item[],
  keyOf: (item: Item) => string | undefined,
  lookOf: (key: string) => BucketLook,
  rest?: BucketLook,
): BucketDraft<Item>[] => {
  const groups = groupBy(items, keyOf)
  const drafts = [...groups]
    .flatMap(([key, members]) => (key === undefined ? [] : { key, members }))
    .sort((a, b) => b.members.length - a.members.length || compareNames(a.key, b.key))
    .map(({ key, members }) => ({ ...lookOf(key), items: members }))
  return rest ? [...drafts, { ...rest, items: groups.get(undefined) ?? [] }] : drafts
}

/** The key of each item that shares it with another. */
export const findSharedKeys = <Item>(
  items: readonly Item[],
  keyOf: (item: Item) => string,
): Map<Item, string> =>
  new Map(
    [...groupBy(items, keyOf)].flatMap(([key, members]) =>
      members.length > 1 ? members.map((item) => [item, key] as const) : [],
    ),
  )
