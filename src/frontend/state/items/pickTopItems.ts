/*
 * Picks what a sidebar section shows by handing explorer items to the general recency ranking. The
 * functions here translate between the two: they supply the id, the name and the date of an item,
 * and choose the order that suits the category.
 */
import type { MruEntry } from '@/frontend/library/recency'
import {
  compareArtifactsByRecency,
  resolveSidebarTopItems,
  type SidebarTopItems,
} from '@/frontend/library/recencyRanking'
import { compareNames } from '@/shared/library/compareNames'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import { isArtifactCategory } from '@/shared/library/libraryCategoryMeta'
import { type ExplorerItem, getItemId, getItemLabel, getUpdatedAt } from './explorerItem'

/**
 * Reduces an item to the two fields by which the artifact comparison works.
 */
const artifactOf = (item: ExplorerItem) => ({ name: getItemLabel(item), updatedAt: getUpdatedAt(item) })

const compareArtifacts = (a: ExplorerItem, b: ExplorerItem) =>
  compareArtifactsByRecency(artifactOf(a), artifactOf(b))

const compareSchemaObjectsByName = (a: ExplorerItem, b: ExplorerItem) =>
  compareNames(getItemLabel(a), getItemLabel(b))

/**
 * Returns the comparison without calling it. Schema objects are ordered by name alone, and no date
 * plays a part.
 */
const orderOf = (category: LibraryCategory) =>
  isArtifactCategory(category) ? compareArtifacts : compareSchemaObjectsByName

/** The few items that a section shows: the last used, then the first of the others. */
export const pickTopItems = (
  category: LibraryCategory,
  items: readonly ExplorerItem[],
  mruEntries: readonly MruEntry[],
): SidebarTopItems<ExplorerItem> => resolveSidebarTopItems(items, mruEntries, getItemId, orderOf(category))
