/*
 * Makes the cards of one level from its sorted groups. `listMembers` decides which groups get a
 * card of their own and folds the others into a last one; `buildLevelNodes` then adds the figures
 * that need the whole level or its parent, such as bar lengths and percentages. The fold has to
 * come first, because its value takes part in the scale of the bars. Groups are compared by
 * identity, so `active` and the winner must be objects out of `groups`.
 */
import { DECOMP_OTHER_VALUE } from '@/shared/insights/configs/normalizeDecompConfig'
import type { DecompScaleMode } from '@/shared/insights/decompConfig'
import { type DecompGroupEntry, type DecompMeasureContext, measureRows } from './decompGroups'
import { DECOMP_ROOT_ID, type DecompNode, type SmartDirection } from './decompTree'

interface LevelPlan {
  levelIndex: number
  /** In the order in which they are shown. */
  groups: DecompGroupEntry[]
  active?: DecompGroupEntry
  winner?: { group: DecompGroupEntry; direction: SmartDirection }
  /** 0 shows all. */
  maxNodes: number
  scaleMode: DecompScaleMode
  measure: DecompMeasureContext
  root: DecompNode
  parent: DecompNode
  labelOf: (rawValue: string) => string
}

type Member = Pick<
  DecompNode,
  'id' | 'rawValue' | 'label' | 'value' | 'recordCount' | 'isActive' | 'isOtherBucket' | 'smartDirection'
>

/** Half a surrogate pair, which a cut text can end in, has no encoding. */
const LONE_SURROGATE = /[\uD800-\uDFFF]/gu

const makePathNodeId = (parent: DecompNode, levelIndex: number, rawValue: string): string => {
  // Encoding escapes ':' and '|', which join the parts of an id. `encodeURIComponent` throws on a
  // lone surrogate, so that is replaced first.
  const step = `${levelIndex}:${encodeURIComponent(rawValue.replace(LONE_SURROGATE, '\uFFFD'))}`
  // The root's id is left out, which gives '0:East|1:Lamps' for a card on the second level.
  return parent.id === DECOMP_ROOT_ID ? step : `${parent.id}|${step}`
}

/** The active member is never folded away: it takes the last place. */
const pickVisible = ({ groups, active, maxNodes }: LevelPlan): DecompGroupEntry[] => {
  if (maxNodes === 0) return groups
  const first = groups.slice(0, maxNodes)
  // With two places and the fourth group active, the first and fourth are shown. The active card
  // then has rank 1, not 3.
  return !active || first.includes(active) ? first : first.with(-1, active)
}

const foldOthers = (folded: DecompGroupEntry[], { levelIndex, measure }: LevelPlan): Member => {
  // Measured afresh from the rows, since averages and distinct counts cannot be worked out from
  // the values of the groups.
  const rows = folded.flatMap((group) => group.rows)
  return {
    id: `${levelIndex}:${DECOMP_OTHER_VALUE}`,
    rawValue: DECOMP_OTHER_VALUE,
    label: `+ ${folded.length} more items…`,
    value: measureRows(rows, measure),
    recordCount: rows.length,
    isActive: false,
    isOtherBucket: true,
  }
}

const listMembers = (plan: LevelPlan): Member[] => {
  const { groups, levelIndex, parent, active, winner, labelOf } = plan
  const visible = pickVisible(plan)
  const members = visible.map(
    (group): Member => ({
      id: makePathNodeId(parent, levelIndex, group.rawValue),
      rawValue: group.rawValue,
      label: labelOf(group.rawValue),
      value: group.value,
      recordCount: group.rows.length,
      isActive: group === active,
      isOtherBucket: false,
      smartDirection: group === winner?.group ? winner.direction : undefined,
    }),
  )
  if (visible.length === groups.length) return members
  const shown = new Set(visible)
  // A slice would not do: the active group may have been lifted out from among the rest.
  const folded = groups.filter((group) => !shown.has(group))
  return [...members, foldOthers(folded, plan)]
}

/**
 * Null, NaN and infinite values get no bar and cannot spoil the maximum.
 */
const magnitude = (value: number | null): number =>
  value !== null && Number.isFinite(value) ? Math.abs(value) : 0

/**
 * Null unless the whole is above zero. Shares may lie outside 0 to 100 when signs are mixed: 30 of
 * 20 is 150 percent.
 */
const percentOf = (value: number | null, whole: number | null): number | null =>
  value !== null && whole !== null && whole > 0 ? (value / whole) * 100 : null

/**
 * Dividing by the absolute base keeps a rise positive: from -10 to -5 is +50 percent. A base of
 * zero or null has no change.
 */
const changeFrom = (value: number | null, base: number | null): number | null =>
  value !== null && base ? ((value - base) / Math.abs(base)) * 100 : null

/** The cards of one level: its first members and one for the rest, each compared with its parent. */
export const buildLevelNodes = (plan: LevelPlan): DecompNode[] => {
  const { levelIndex, scaleMode, root, parent } = plan
  const { isNonAdditive } = plan.measure
  const members = listMembers(plan)
  // Null means that the members are compared with each other alone. That also goes for the parent
  // scale of a measure that does not add up.
  const against = { root: root.value, parent: isNonAdditive ? null : parent.value, level_max: null }[
    scaleMode
  ]
  // A member can be larger than the total it belongs to: 30 and -10 add up to 20. Taking the
  // larger of both as the full bar keeps each fraction between 0 and 1.
  const fullBar = members.reduce((most, { value }) => Math.max(most, magnitude(value)), magnitude(against))
  return members.map(
    ({ id, rawValue, label, value, recordCount, isActive, isOtherBucket, smartDirection }, rank) => ({
      id,
      levelIndex,
      rank,
      rawValue,
      label,
      value,
      recordCount,
      percentOfParent: isNonAdditive ? null : percentOf(value, parent.value),
      percentOfTotal: isNonAdditive ? null : percentOf(value, root.value),
      vsParentDeltaPercent: isNonAdditive ? changeFrom(value, parent.value) : null,
      barFraction: fullBar > 0 ? magnitude(value) / fullBar : 0,
      isNegative: value !== null && value < 0,
      isActive,
      isOtherBucket,
      smartDirection,
    }),
  )
}
