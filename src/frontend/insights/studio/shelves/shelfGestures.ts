import { hasParseableDates, nameWithBucket } from '@/frontend/insights/studio/fields/dateParts'
import {
  applyVisualPatch,
  mergeVisualPatches,
  type VisualPatch,
} from '@/frontend/insights/visuals/visualPatch'
import { asXLevels } from '@/shared/insights/engine/shelf/effectiveLevels'
import { formatShelfLabel } from '@/shared/insights/engine/shelf/formatShelfLabel'
import { insertShelfItem, reorderShelfItem } from '@/shared/insights/engine/shelf/shelfEdits'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { buildItemForShelf, getItemsForShelf, type ShelfContext, writeShelfItems } from './shelfBindings'
import type { ShelfDefinition, ShelfId } from './shelfLayouts'

/** Where a pill lies. */
export interface PillPlace {
  sourceShelf: ShelfId
  sourceIndex: number
}

/** A gap between the pills of a shelf; 0 is before the first. Absent: after the last. */
export interface DropTarget {
  shelf: ShelfDefinition
  position?: number
}

const itemsWith = (item: ShelfItem, { shelf, position }: DropTarget, context: ShelfContext): ShelfItem[] => {
  const items = getItemsForShelf(shelf.id, context.settings)
  const built = buildItemForShelf(shelf.id, item, context)
  return shelf.maxItems ? insertShelfItem(items, built, position ?? items.length, shelf.maxItems) : [built]
}

export const dropField = (field: ShelfItem, target: DropTarget, context: ShelfContext): VisualPatch =>
  writeShelfItems(target.shelf.id, itemsWith(field, target, context), context)

export const removePill = ({ sourceShelf, sourceIndex }: PillPlace, context: ShelfContext): VisualPatch =>
  writeShelfItems(
    sourceShelf,
    getItemsForShelf(sourceShelf, context.settings).toSpliced(sourceIndex, 1),
    context,
  )

export const updatePill = (
  { sourceShelf, sourceIndex }: PillPlace,
  change: Partial<ShelfItem>,
  context: ShelfContext,
): VisualPatch => {
  const items = getItemsForShelf(sourceShelf, context.settings)
  const changed = items.map((item, index) => (index === sourceIndex ? { ...item, ...change } : item))
  return writeShelfItems(sourceShelf, changed, context)
}

/** Moves a pill along its shelf or to another one. Undefined if nothing changes. */
export const movePill = (
  pill: PillPlace,
  target: DropTarget,
  context: ShelfContext,
): VisualPatch | undefined => {
  const { shelf, position } = target
  const items = getItemsForShelf(pill.sourceShelf, context.settings)
  const item = items[pill.sourceIndex]
  if (!item) return undefined
  if (shelf.id === pill.sourceShelf) {
    const reordered = shelf.maxItems
      ? reorderShelfItem(items, pill.sourceIndex, position ?? items.length)
      : items
    return reordered === items ? undefined : writeShelfItems(shelf.id, reordered, context)
  }
  const taken = removePill(pill, context)
  // Two shelves may write the same record: the second write starts from the first.
  const afterwards = { ...context, settings: applyVisualPatch(context.settings, taken) }
  return mergeVisualPatches(taken, writeShelfItems(shelf.id, itemsWith(item, target, context), afterwards))
}

/** Undefined unless both axes hold a field. */
export const swapScatterAxes = ({ x, y: [first, ...others] }: InsightEncoding): VisualPatch | undefined =>
  x &&
  first && {
    encoding: {
      ...asXLevels([{ field: first.field, format: first.format }]),
      y: [{ field: x.field, aggregation: 'NONE', format: x.format }, ...others],
    },
  }

const hasSeveralSeries = ({ y, color }: InsightEncoding): boolean => color !== undefined || y.length > 1

/** Whether the x-axis has dates, years or other periods. */
const isOverTime = ({ x }: InsightEncoding, { fields }: ShelfContext): boolean =>
  fields.some(
    ({ name, kind, meaning }) => name === x?.field && (kind === 'date' || meaning.role === 'period'),
  )

/**
 * A first chart with one series has no legend, and sorts its bars by value. A second series brings the legend
 * back, and a date or a period on the x-axis brings back the order of time.
 */
export const keepReadable = <Patch extends VisualPatch>(patch: Patch, context: ShelfContext): Patch => {
  if (!patch.encoding) return patch
  const { encoding: before } = context.settings
  const after = { ...before, ...patch.encoding }
  const isRanked = before.sortBy?.target === 'y' && !before.sortBy.topN
  const encoding = {
    ...patch.encoding,
    ...(hasSeveralSeries(after) && !hasSeveralSeries(before) && { showLegend: true }),
    ...(isRanked && isOverTime(after, context) && !isOverTime(before, context) && { sortBy: undefined }),
  }
  return { ...patch, encoding }
}

export const formatPillCaption = (
  item: ShelfItem,
  field: ClassifiedField | undefined,
  isMeasureShelf = false,
): string => {
  if (isMeasureShelf) return formatShelfLabel(item)
  return item.alias?.trim() || nameWithBucket(item.field, hasParseableDates(field) ? item.dateBucket : 'raw')
}
