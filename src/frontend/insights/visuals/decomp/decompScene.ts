import { countOf, formatCount } from '@/shared/counts'
import type { DecompConfig } from '@/shared/insights/decompConfig'
import type { DecompNode, DecompTreeResult } from '@/shared/insights/engine/decomp/decompTree'
import { formatExportPercentage } from '@/shared/insights/numbers/formatExportNumber'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import type { DecompAction } from './decompActions'
import type { DecompColors } from './nodeColors'

/** What every part of a drawn tree reads, and how it acts on the tree. */
export interface DecompScene {
  tree: DecompTreeResult
  config: DecompConfig
  colors: DecompColors
  classifiedFields: ClassifiedField[]
  /** Its cards have two lines instead of three. */
  isCompactCard: boolean
  onAction: (action: DecompAction) => void
  onShowAllMembers: (levelIndex: number, showsAll: boolean) => void
}

/** A node's share of its parent or, where members don't add up, its signed change against the parent. */
export const describeShare = (node: DecompNode, { isNonAdditive }: DecompTreeResult): string | undefined => {
  const percentage = isNonAdditive ? node.vsParentDeltaPercent : node.percentOfParent
  return percentage === null ? undefined : formatExportPercentage(percentage, isNonAdditive)
}

/** The share as a card writes it, if the settings show it. */
export const describeCardShare = (node: DecompNode, tree: DecompTreeResult, config: DecompConfig) => {
  const share = config.showPercentOfParent ? describeShare(node, tree) : undefined
  return share && tree.isNonAdditive ? `${share} vs parent` : share
}

export const describeExtent = ({ levels, root }: DecompTreeResult): string =>
  `${countOf(levels.length, 'level')} · ${formatCount(root.recordCount)} rows`
