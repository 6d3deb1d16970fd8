import { MONTH_SHORT_NAMES } from '@/shared/insights/engine/values/months'

const ISO_PERIOD_RE = /^(\d{4})-(\d\d)(?:-(\d\d))?$/

/** "2024-03" and "2024-03-05" as people write them: "Mar 2024", "Mar 5, 2024". Others stay as they are. */
export const namePeriod = (label: string): string => {
  const [, year, month, day] = ISO_PERIOD_RE.exec(label) ?? []
  const name = MONTH_SHORT_NAMES[Number(month) - 1]
  if (!name) return label
  return day === undefined ? `${name} ${year}` : `${name} ${Number(day)}, ${year}`
}
