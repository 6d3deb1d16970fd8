import { MONTH_SHORT_NAMES } from '@/shared/insights/engine/values/months'

const YEAR_RE = /^\d{4}$/
const YEAR_MONTH_RE = /^\d{4}-\d{2}$/
const MONTH_NUMBER_RE = /^(0[1-9]|1[0-2])$/

const restUnder = (parent: string, child: string): string | undefined => {
  if (YEAR_RE.test(parent) && child.startsWith(`${parent}-`)) {
    const rest = child.slice(parent.length + 1)
    return MONTH_NUMBER_RE.test(rest) ? MONTH_SHORT_NAMES[Number(rest) - 1] : rest
  }
  const separator = YEAR_MONTH_RE.test(parent)
    ? '-'
    : MONTH_SHORT_NAMES.some((name) => name === parent)
      ? ' '
      : ''
  return separator && child.startsWith(parent + separator) ? child.slice(parent.length + 1) : undefined
}

/** A date's label without what its parents say already: under 2024, "2024-03" is "Mar". */
export const formatHierarchicalChildLabel = (parentValues: string[], childValue: string): string => {
  for (const parent of parentValues.toReversed()) {
    const rest = restUnder(parent, childValue)
    if (rest !== undefined) return rest
  }
  return childValue
}

/** The labels of all levels, outermost first, each without what those above it say. */
export const formatHierarchy = (labels: string[]): string[] =>
  labels.map((label, level) => formatHierarchicalChildLabel(labels.slice(0, level), label))
