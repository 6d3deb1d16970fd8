import { createPeriodReader } from '@/shared/columns/periods'
import { BLANK_LABEL } from './labels'

/** The collator knows neither signs nor fractions: to it 0.15 comes after 0.2. */
export const PLAIN_NUMBER_RE = /^-?\d+(?:\.\d+)?$/

/** "07.2023" comes before "01.2024". */
const MONTH_RE = /^(?:0?[1-9]|1[0-2])\.(?:19|20)\d\d$/

const collator = new Intl.Collator(undefined, { numeric: true })

/** Orders labels that belong together: blank last, periods in order of time, numbers in texts by value. */
export const orderLabels = (labels: readonly string[]): ((a: string, b: string) => number) => {
  const readPeriod = createPeriodReader(labels)
  const areDecimals = labels.some((label) => PLAIN_NUMBER_RE.test(label) && !MONTH_RE.test(label))
  return (a, b) => {
    if (a === b) return 0
    if (a === BLANK_LABEL) return 1
    if (b === BLANK_LABEL) return -1
    const areMonths = !areDecimals && MONTH_RE.test(a) && MONTH_RE.test(b)
    if (!areMonths && PLAIN_NUMBER_RE.test(a) && PLAIN_NUMBER_RE.test(b))
      return Number(a) - Number(b) || collator.compare(a, b)
    const periodA = readPeriod(a)
    const periodB = periodA && readPeriod(b)
    const isSameKind = periodB !== null && periodA?.kind === periodB.kind
    return (isSameKind && periodA.rank - periodB.rank) || collator.compare(a, b)
  }
}

interface Group {
  /** One for each level, outermost first. */
  labels: string[]
}

/** In a hierarchy, blank labels stay last within their parent whatever the direction. */
export const orderGroups = (
  groups: readonly Group[],
  isDescending = false,
): ((a: Group, b: Group) => number) => {
  const levels = groups[0]?.labels ?? []
  const orders = levels.map((_, level) => orderLabels(groups.map(({ labels }) => labels[level] ?? '')))
  return (a, b) => {
    const level = a.labels.findIndex((label, index) => label !== b.labels[index])
    const labels: [string, string] = [a.labels[level] ?? '', b.labels[level] ?? '']
    const isReversed = isDescending && (levels.length === 1 || !labels.includes(BLANK_LABEL))
    return (isReversed ? -1 : 1) * (orders[level]?.(...labels) ?? 0)
  }
}

/** For a single pair. A list is sorted by `orderLabels`. */
export const compareBucketValues = orderLabels([])
