import type { SqlDialect } from '@/shared/data/sqlDialect'
import { hasOneSchema } from '@/shared/sql/quoting'

/** The schema that a generated CREATE statement writes in front of its object, if any. */
export const resolveEffectiveSchema = (dialect: SqlDialect, schema?: string): string | undefined => {
  const name = schema?.trim()
  if (hasOneSchema(dialect)) return name && !/^(main|default)$/i.test(name) ? name : undefined
  if (name) return name
  if (dialect === 'tsql') return 'dbo'
  return dialect === 'postgres' ? 'public' : undefined
}
