/*
 * Breaks a measure down into a tree of which one path is open. The main loop carries three things
 * from level to level: `slice`, the rows still in play, `parent`, the card they belong to, and
 * `path`, the members chosen so far. A level splits the slice, picks its active member, has its
 * cards built and then narrows all three, so the order of the steps inside the loop matters. What
 * is left of the slice at the end becomes `leafRows`.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { toDayText } from '@/shared/data/dateText'
import type {
  DecompConfig,
  DecompDimension,
  DecompLevelSetting,
  DecompPathStep,
} from '@/shared/insights/decompConfig'
import { storedValueReader } from '@/shared/insights/engine/rows/readTexts'
import { formatHierarchicalChildLabel } from '@/shared/insights/engine/shelf/formatHierarchicalChildLabel'
import { alignYear, bucketValue } from '@/shared/insights/engine/values/bucketValue'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import { fitNumberScale, measureExtent } from '@/shared/insights/numbers/numberScale'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { buildLevelNodes } from './buildLevelNodes'
import { dimensionOf, keyOf, toDimensionOption } from './decompDimensions'
import {
  type DecompGroupEntry,
  type DecompMeasureContext,
  type DecompSplit,
  findBestGroup,
  findSmartSplitDimension,
  groupRows,
  measureRows,
  resolveMeasureContext,
  sortGroupedEntries,
} from './decompGroups'
import { DECOMP_ROOT_ID, type DecompLevel, type DecompNode, type DecompTreeResult } from './decompTree'

interface DecompTreeInput {
  /** Filtered already. */
  rows: RowValues[]
  encoding: Pick<InsightEncoding, 'y'>
  /** Normalized. */
  config: DecompConfig
  /** The levels that show all their members. */
  expandedOtherLevels?: ReadonlySet<number>
  classifiedFields?: ClassifiedField[]
}

/**
 * The root stands before level 0, hence the index -1, and is its own whole, hence 100 percent. Its
 * bar is full for a negative value too, and empty for null or zero.
 */
const buildRoot = (rows: RowValues[], measure: DecompMeasureContext): DecompNode => {
  const value = measureRows(rows, measure)
  return {
    id: DECOMP_ROOT_ID,
    levelIndex: -1,
    rank: 0,
    rawValue: DECOMP_ROOT_ID,
    label: measure.label,
    value,
    recordCount: rows.length,
    percentOfParent: 100,
    percentOfTotal: 100,
    vsParentDeltaPercent: null,
    barFraction: value ? 1 : 0,
    isNegative: value !== null && value < 0,
    isActive: true,
    isOtherBucket: false,
  }
}

/** A smart level that is locked, or has nothing to choose from, keeps its field and still marks its winner. */
const splitRows = (
  rows: RowValues[],
  setting: DecompLevelSetting,
  settings: DecompLevelSetting[],
  candidates: DecompDimension[],
  measure: DecompMeasureContext,
): DecompSplit => {
  const { splitMode, locked } = setting
  // False for a manual or locked level, and falsy as well when the search finds no dimension; both
  // cases fall through to the level's own setting.
  const smart =
    splitMode !== 'manual' && !locked && findSmartSplitDimension(rows, candidates, measure, splitMode)
  if (smart) return smart
  const groups = groupRows(rows, alignYear(setting, settings), measure)
  return {
    dimension: setting,
    groups,
    winner: splitMode === 'manual' ? undefined : findBestGroup(groups, splitMode),
  }
}

/** The member that a stored step names, also in the spelling of its source or of an earlier version. */
const findStored = (
  groups: DecompGroupEntry[],
  { field, dateBucket, value }: DecompPathStep,
  rows: RowValues[],
): DecompGroupEntry | undefined => {
  // Both sides of the comparison end as day text, so a step stored as '2024-03-05T00:00:00.000Z'
  // still finds the member '2024-03-05'.
  const member = toDayText(bucketValue(storedValueReader(rows, field, [value])(value), dateBucket))
  return groups.find(({ rawValue }) => toDayText(rawValue) === member)
}

/** A measure broken down level by level, each within the active member of the level before. */
export const buildDecompTree = (input: DecompTreeInput): DecompTreeResult => {
  const { rows, encoding, config, expandedOtherLevels, classifiedFields = [] } = input
  const { explainByFields, activePath } = config
  const measure = resolveMeasureContext(encoding)
  const root = buildRoot(rows, measure)

  const levels: DecompLevel[] = []
  const path: DecompPathStep[] = []
  // Reads `levels` while it grows, so the answer changes as the loop goes on. After the loop the
  // same test tells which dimensions can still be added.
  const isUnused = (dimension: DecompDimension) => !levels.some((level) => keyOf(level) === keyOf(dimension))
  let slice = rows
  let parent = root

  // `levelIndex` is the position in the config, not in `levels`. Stored steps and expanded levels
  // are looked up by it, so it must not close up when a level is skipped.
  for (const [levelIndex, setting] of config.expandedDimensions.entries()) {
    const {
      dimension,
      groups: found,
      winner,
    } = splitRows(slice, setting, config.expandedDimensions, explainByFields.filter(isUnused), measure)
    // Comes before anything is carried on: a repeated dimension leaves the slice, the parent and
    // the path as they were for the next level.
    if (!isUnused(dimension)) continue
    const isSame = (other: DecompDimension) => keyOf(other) === keyOf(dimension)
    const { splitMode, locked = false } = setting
    const groups = sortGroupedEntries(found, config.sortOrder)
    const step = activePath.find((stored) => stored.levelIndex === levelIndex)
    // A stored step counts only while the level still splits by the same dimension; a smart level
    // may have moved to another one. The value is read against all rows of the tree, not the
    // slice, so its reading does not depend on the path above.
    const chosen = step && isSame(step) ? findStored(groups, step, rows) : undefined
    // The stored choice goes before the smart winner, and that before the first member in sort
    // order. Without groups it is undefined.
    const active = chosen ?? winner ?? groups[0]
    const isOtherExpanded = expandedOtherLevels?.has(levelIndex) ?? false
    // At this point `path` ends with the level above, as this level's own step is pushed further
    // down. A dimension without a date bucket gets no context for its labels.
    const above = (dimension.dateBucket ?? 'raw') === 'raw' ? [] : path.map(({ value }) => value)
    const nodes = buildLevelNodes({
      levelIndex,
      groups,
      active,
      winner: winner && splitMode !== 'manual' ? { group: winner, direction: splitMode } : undefined,
      maxNodes: isOtherExpanded ? 0 : config.maxNodesPerLevel,
      scaleMode: config.scaleMode,
      measure,
      root,
      parent,
      labelOf: (rawValue) => formatHierarchicalChildLabel(above, rawValue),
    })
    const activeNode = nodes.find(({ isActive }) => isActive)
    levels.push({
      ...toDimensionOption(explainByFields.find(isSame) ?? dimension),
      levelIndex,
      splitMode,
      locked,
      parent,
      nodes,
      activeNode,
      totalDistinctCount: groups.length,
      isOtherExpanded,
      hasMixedSigns:
        nodes.some(({ isNegative }) => isNegative) && nodes.some(({ value }) => (value ?? 0) > 0),
    })
    if (active) path.push({ levelIndex, ...dimensionOf(dimension), value: active.rawValue })
    // A level without members empties the slice, so the levels below it have no cards either,
    // while `parent` stays at the last card that exists.
    slice = active?.rows ?? []
    parent = activeNode ?? parent
  }

  const availableDimensions = explainByFields.filter(isUnused).map(toDimensionOption)
  // A field that is offered for explaining already is left out by its name, even if it is offered
  // there with a date bucket.
  const moreDatasetDimensions = classifiedFields
    .filter(({ name, kind }) => kind !== 'measure' && !explainByFields.some(({ field }) => field === name))
    .map(({ name }) => toDimensionOption({ field: name }))
    .filter(isUnused)
  // The scale is fitted to the root and the cards of all levels together, so that numbers in one
  // tree can be compared by eye.
  const values = [root, ...levels.flatMap(({ nodes }) => nodes)].map(({ value }) => value)
  return {
    measureLabel: measure.label,
    measureFormat: measure.format,
    numberScale: fitNumberScale(measureExtent(values), measure.field),
    aggregation: measure.aggregation,
    isNonAdditive: measure.isNonAdditive,
    root,
    levels,
    resolvedActivePath: path,
    leafRows: slice,
    availableDimensions,
    moreDatasetDimensions,
    canAddLevel: availableDimensions.length + moreDatasetDimensions.length > 0,
  }
}
