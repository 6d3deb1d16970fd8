import type { SqlDialect } from '@/shared/data/sqlDialect'

/** Selects so many rows. `from` is the statement from its FROM on, `gap` what stands between the clauses. */
export const selectFirstRows = (from: string, count: number, dialect: SqlDialect, gap = ' '): string => {
  if (dialect === 'tsql') return `SELECT TOP ${count} *${gap}${from}`
  const limit = dialect === 'oracle' ? `FETCH FIRST ${count} ROWS ONLY` : `LIMIT ${count}`
  return ['SELECT *', from, limit].join(gap)
}
