import { isRecord } from './isRecord'

/** Whether two records would be stored alike. An undefined member counts as absent, and the order doesn't matter. */
export const isSameData = (a: unknown, b: unknown): boolean => {
  if (Object.is(a, b)) return true
  if (Array.isArray(a) && Array.isArray(b))
    return a.length === b.length && a.every((item, index) => isSameData(item, b[index]))
  return isRecord(a) && isRecord(b) && Object.keys({ ...a, ...b }).every((key) => isSameData(a[key], b[key]))
}
