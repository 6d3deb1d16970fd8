/*
 * Builds the category axis of a bar, line or area chart: a single flat one, or two rows of labels
 * where categories have several levels. The two-row form starts from the flat axis, swaps its
 * labels for the innermost level and adds a second axis for the parents. Both rows have one entry
 * per category, so the index of a label is what ties them together.
 */
import { FONT_FAMILY } from '@/frontend/insights/charts/option/fontFamilies'
import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { placeParentLabels } from '@/shared/insights/engine/chart/levelLabels'
import { BLANK_LABEL } from '@/shared/insights/engine/values/labels'
import type { CartesianPlan } from './cartesianPlan'

export const MANY_CATEGORIES = 24
const LEVEL_LABELS_UP_TO = 10
const ALL_LABELS_UP_TO = 18

const baseAxis = (theme: ChartTheme) => ({
  type: 'category' as const,
  axisTick: { show: false },
  axisLabel: { color: theme.textMuted, fontSize: 11, fontFamily: FONT_FAMILY, hideOverlap: true },
})

/** Many names are slanted. Months and days are thinned out instead. */
export const hasLeaningLabels = ({ data, isHorizontal, isCalendar }: CartesianPlan): boolean =>
  !isHorizontal && !isCalendar && data.categories.length > LEVEL_LABELS_UP_TO

const buildFlatAxis = (plan: CartesianPlan) => {
  const { data, theme, isHorizontal, isLineLike, isCalendar, nameCategory } = plan
  const { categories } = data
  const base = baseAxis(theme)
  // Up to 18 names are all written, because an interval of 0 skips none. Beyond that, and for
  // upright months or days of any number, the library chooses which to leave out.
  const isThinned = categories.length > ALL_LABELS_UP_TO || (isCalendar && !isHorizontal)
  return {
    ...base,
    data: categories,
    boundaryGap: !isLineLike,
    inverse: isHorizontal,
    axisLine: { lineStyle: { color: theme.borderHairline } },
    axisLabel: {
      ...base.axisLabel,
      formatter: nameCategory,
      interval: isThinned ? ('auto' as const) : 0,
      // Without its name, the rows without a date would pass for those of the last month.
      showMaxLabel: categories.at(-1) === BLANK_LABEL || undefined,
      rotate: hasLeaningLabels(plan) ? 28 : 0,
      width: isHorizontal ? 130 : 96,
      overflow: 'truncate' as const,
    },
  }
}

/** The library lays out every label, empty or not, and compares it with all others. That takes minutes for many. */
const MOST_COMPARED = 1000
const MOST_PARENTS = 400

/**
 * Returns 0 to keep all labels, or a test that passes only some of the named ones. Of 1200 labels
 * with 900 named, the step is ceil(900 / 400) = 3, so 300 stay.
 */
const parentInterval = (labels: string[]): 0 | ((index: number) => boolean) => {
  if (labels.length <= MOST_COMPARED) return 0
  const named = labels.flatMap((label, index) => (label ? [index] : []))
  const step = Math.ceil(named.length / MOST_PARENTS)
  const shown = new Set(named.filter((_, place) => place % step === 0))
  return (index: number) => shown.has(index)
}

/** Two rows of labels: where the children's leave each other no room, the parents' still show. */
const buildLevelAxes = (plan: CartesianPlan, tuples: string[][]) => {
  const { theme, isLineLike } = plan
  const base = baseAxis(theme)
  const interval = tuples.length <= MANY_CATEGORIES ? 0 : ('auto' as const)
  const leaves = {
    ...buildFlatAxis(plan),
    axisLabel: {
      ...base.axisLabel,
      fontSize: 10.5,
      lineHeight: 15,
      margin: 8,
      interval,
      // The axis data remain the full categories, and only the text is shortened to the last
      // level.
      formatter: (category: string, index: number) => tuples[index]?.at(-1) ?? category,
    },
  }
  const parentLabels = placeParentLabels(tuples)
  const parents = {
    ...base,
    data: parentLabels,
    boundaryGap: !isLineLike,
    position: 'bottom' as const,
    offset: 23,
    axisLine: { show: false },
    axisPointer: { show: false },
    axisLabel: {
      ...base.axisLabel,
      color: theme.textPrimary,
      fontWeight: 600,
      lineHeight: 18,
      margin: 3,
      interval: parentInterval(parentLabels),
    },
  }
  return [leaves, parents]
}

export const buildCategoryAxes = (plan: CartesianPlan) => {
  const { categories, categoryTuples: tuples } = plan.data
  // Tuples are looked up by index, so they must match the categories one to one. Places added by
  // `fillPeriods` have no tuples: the lengths then differ and the flat axis is used.
  const hasLevels =
    !plan.isHorizontal && tuples?.length === categories.length && tuples.some((labels) => labels.length > 1)
  return hasLevels ? buildLevelAxes(plan, tuples) : [buildFlatAxis(plan)]
}
