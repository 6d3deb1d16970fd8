import { mergeAccumulators } from '@/shared/insights/engine/rows/accumulator'
import { OTHER_LABEL } from '@/shared/insights/engine/values/labels'
import type { Category, Part } from './groupRows'

/** One category of all their rows, so that an average stays an average over rows. */
export const foldIntoOther = (categories: Category[], parts: Part[]): Category => {
  const other: Category = { labels: [OTHER_LABEL], accumulators: [] }
  for (const { accumulators } of categories) {
    parts.forEach(({ measure }, place) => {
      const accumulator = accumulators[place]
      if (!accumulator) return
      const total = other.accumulators[place] ?? measure.start()
      other.accumulators[place] = total
      mergeAccumulators(total, accumulator)
    })
  }
  return other
}
