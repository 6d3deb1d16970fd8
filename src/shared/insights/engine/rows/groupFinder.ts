import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { type Bucketed, createBucketReader } from '@/shared/insights/engine/values/bucketValue'

/** Gives the label of the group that a row falls into by one field. */
export const labelReader = ({ field, dateBucket }: Bucketed): ((row: RowValues) => string) => {
  const read = cellReader(field)
  const toLabel = createBucketReader(dateBucket)
  return (row) => toLabel(read(row))
}

/** Finds the group of a row by several fields, and adds it to `groups` when the row is its first. */
export const groupFinder = <Group>(
  levels: Bucketed[],
  whenNone: string,
  groups: Group[],
  start: (labels: string[]) => Group,
): ((row: RowValues) => Group) => {
  const [readFirst = () => whenNone, ...inner] = levels.map(labelReader)
  const known = new Map<string, Group>()
  return (row) => {
    let key = readFirst(row)
    for (const read of inner) key += `\0${read(row)}`
    let group = known.get(key)
    if (!group) {
      group = start(inner.length > 0 ? [readFirst, ...inner].map((read) => read(row)) : [key])
      known.set(key, group)
      groups.push(group)
    }
    return group
  }
}
