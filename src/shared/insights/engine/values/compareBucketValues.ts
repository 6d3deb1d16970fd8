import { readPeriod } from '@/shared/columns/periods'
import { BLANK_LABEL } from './labels'

/** The collator knows neither signs nor fractions: to it 0.15 comes after 0.2. */
export const PLAIN_NUMBER_RE = /^-?\d+(?:\.\d+)?$/

const collator = new Intl.Collator(undefined, { numeric: true })

/** Blank last, months and the like in calendar order, numbers in texts by value. */
export const compareBucketValues = (a: string, b: string): number => {
  if (a === b) return 0
  if (a === BLANK_LABEL) return 1
  if (b === BLANK_LABEL) return -1
  if (PLAIN_NUMBER_RE.test(a) && PLAIN_NUMBER_RE.test(b))
    return Number(a) - Number(b) || collator.compare(a, b)
  const periodA = readPeriod(a)
  const periodB = periodA && readPeriod(b)
  const isSameKind = periodB !== null && periodA?.kind === periodB.kind
  return (isSameKind && periodA.rank - periodB.rank) || collator.compare(a, b)
}
