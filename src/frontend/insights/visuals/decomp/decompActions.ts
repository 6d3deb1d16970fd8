import type { CrossFilter } from '@/shared/insights/crossFilter'
import type {
  DecompConfig,
  DecompDimension,
  DecompLevelSetting,
  DecompPathStep,
  DecompSplitMode,
} from '@/shared/insights/decompConfig'
import { dimensionOf, keyOf } from '@/shared/insights/engine/decomp/decompDimensions'
import { type DecompNode, type DecompTreeResult, findLevel } from '@/shared/insights/engine/decomp/decompTree'

export type DecompAction =
  /** A member, or the root. */
  | { kind: 'select'; node: DecompNode }
  | { kind: 'toggleLock'; levelIndex: number }
  /** This level and all after it. */
  | { kind: 'close'; levelIndex: number }
  | { kind: 'reset' }
  /** A new level in place of all those after `levelIndex`. */
  | { kind: 'split'; levelIndex: number; dimension: DecompDimension; splitMode: DecompSplitMode }

interface DecompOutcome {
  patch?: Partial<DecompConfig>
  /** The path by which the other tiles of a dashboard are now filtered. */
  path?: DecompPathStep[]
}

/** Locks are stored twice, and both must agree. */
const withLevels = (levels: DecompLevelSetting[]) => ({
  expandedDimensions: levels,
  lockedLevels: levels.flatMap(({ locked }, levelIndex) => (locked ? [levelIndex] : [])),
})

const stepsBefore = ({ resolvedActivePath }: DecompTreeResult, levelIndex: number): DecompPathStep[] =>
  resolvedActivePath.filter((step) => step.levelIndex < levelIndex)

/** The levels with their current dimensions: a smart level may show another one than is stored. */
const shownLevels = ({ expandedDimensions }: DecompConfig, tree: DecompTreeResult): DecompLevelSetting[] =>
  expandedDimensions.map((level, levelIndex) => ({
    ...dimensionOf(findLevel(tree, levelIndex) ?? level),
    splitMode: level.splitMode,
    ...(level.locked && { locked: true }),
  }))

export const pathTo = (tree: DecompTreeResult, { levelIndex, rawValue }: DecompNode): DecompPathStep[] => {
  const level = findLevel(tree, levelIndex)
  return level
    ? [...stepsBefore(tree, levelIndex), { levelIndex, ...dimensionOf(level), value: rawValue }]
    : []
}

const toggleLock = (config: DecompConfig, tree: DecompTreeResult, levelIndex: number): DecompOutcome => {
  const shown = shownLevels(config, tree)[levelIndex]
  if (!shown) return {}
  const { locked, ...unlocked } = shown
  return {
    patch: withLevels(
      config.expandedDimensions.with(levelIndex, locked ? unlocked : { ...shown, locked: true }),
    ),
  }
}

const resetUnlocked = (config: DecompConfig, tree: DecompTreeResult): DecompOutcome => {
  const kept = [...shownLevels(config, tree).entries()].filter(([was, { locked }]) => locked || was === 0)
  const activePath = kept.flatMap(([was, { locked }], levelIndex) => {
    const step = tree.resolvedActivePath.find((step) => step.levelIndex === was)
    return locked && step ? [{ ...step, levelIndex }] : []
  })
  return { patch: { ...withLevels(kept.map(([, level]) => level)), activePath }, path: [] }
}

/** What a gesture changes in the settings, and what the host is told. */
export const resolveDecompAction = (
  config: DecompConfig,
  tree: DecompTreeResult,
  action: DecompAction,
): DecompOutcome => {
  switch (action.kind) {
    case 'select': {
      const path = pathTo(tree, action.node)
      return path.length > 0 ? { patch: { activePath: path }, path } : { path }
    }
    case 'toggleLock':
      return toggleLock(config, tree, action.levelIndex)
    case 'close': {
      const path = stepsBefore(tree, action.levelIndex)
      return {
        patch: { ...withLevels(config.expandedDimensions.slice(0, action.levelIndex)), activePath: path },
        path,
      }
    }
    case 'reset':
      return resetUnlocked(config, tree)
    case 'split': {
      const { splitMode } = action
      const dimension = dimensionOf(action.dimension)
      const keep = action.levelIndex + 1
      const isOffered = config.explainByFields.some((known) => keyOf(known) === keyOf(dimension))
      return {
        patch: {
          ...withLevels([...shownLevels(config, tree).slice(0, keep), { ...dimension, splitMode }]),
          activePath: stepsBefore(tree, keep),
          ...(splitMode !== 'manual' && { smartSplitPreference: splitMode }),
          ...(!isOffered && { explainByFields: [...config.explainByFields, dimension] }),
        },
      }
    }
  }
}

/** Filters by the last step, with those above it as further conditions. No steps clear the filter. */
export const pathToCrossFilter = (path: DecompPathStep[], sourceTileId: string): CrossFilter => {
  const extraPredicates = path.map((step) => ({ ...dimensionOf(step), values: [step.value] }))
  const last = extraPredicates.pop() ?? { field: '', values: [] }
  return { sourceTileId, ...last, ...(extraPredicates.length > 0 && { extraPredicates }) }
}
