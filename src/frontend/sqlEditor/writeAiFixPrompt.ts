/*
 * Builds a one-sentence request to repair a query, worded as a conversion when the text looks like
 * Access. The SQL just decides the wording and isn't part of the sentence.
 */
import { looksLikeAccessSql, PROMPT_DIALECT_LABELS } from '@/shared/ai/promptWords'
import type { SqlDialect } from '@/shared/data/sqlDialect'

export const writeAiFixPrompt = (title: string, sql: string, dialect: SqlDialect): string => {
  const label = PROMPT_DIALECT_LABELS[dialect]
  const task = looksLikeAccessSql(sql)
    ? `convert this MS Access query to valid ${label} using the actual database schema`
    : `fix the query for ${label} using the database schema`
  return `Please take a look at the SQL error in ${title} and ${task}.`
}
