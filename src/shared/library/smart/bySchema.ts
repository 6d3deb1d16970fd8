/*
 * Splits catalog objects by schema and tells whether a list covers at least two schemas that are
 * not system ones.
 */
import { wordsOf } from '@/shared/wordsOf'
import { type BucketDraft, sortByKey } from './smartBucket'

const SYSTEM_SCHEMAS = new Set(
  wordsOf('sys information_schema pg_catalog pg_toast mysql performance_schema sqlite_master'),
)

/**
 * "Sales", " sales" and "sys" together count as one schema: case, outer spaces, blanks and system
 * names make no difference.
 */
export const spansSchemas = (objects: readonly { schema: string }[]): boolean => {
  const schemas = new Set(objects.map(({ schema }) => schema.trim().toLowerCase()))
  return [...schemas].filter((schema) => schema && !SYSTEM_SCHEMAS.has(schema)).length >= 2
}

export const bySchema = <Item extends { schema: string }>(
  objects: readonly Item[],
  subtitle?: string,
): BucketDraft<Item>[] =>
  sortByKey(
    objects,
    ({ schema }) => schema.trim() || 'default',
    (label) => ({ label, icon: 'database', ...(subtitle && { subtitle }) }),
  )
