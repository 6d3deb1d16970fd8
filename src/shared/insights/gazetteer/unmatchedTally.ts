import { BLANK_LABEL } from '@/shared/insights/engine/values/labels'

/** Values that name no place on the map, each with how often it came and why it doesn't. */
export type UnmatchedTally = Map<string, { count: number; reason: string }>

export const trackUnmatched = (tally: UnmatchedTally, label: string, reason: string): void => {
  const key = label || BLANK_LABEL
  const known = tally.get(key)
  if (known) known.count++
  else tally.set(key, { count: 1, reason })
}
