/*
 * Turns the query at hand into ready-made prompts for a conversation. Both exported functions
 * write out their candidates from the query's title and dialect, then pass them through one shared
 * filter, which keeps those that suit the query's text and error. When no query is included, the
 * openings fall back to one fixed example and the follow-ups to an empty list.
 */
import { looksLikeAccessSql, PROMPT_DIALECT_LABELS } from '@/shared/ai/promptWords'
import type { WorkAtHand } from './workAtHand'

export interface Suggestion {
  /** An example is put into the input line; the others are sent at once. */
  kind: 'convert' | 'fix' | 'example'
  label: string
  prompt: string
}

const EXAMPLE = 'Show top 10 customers by fulfilled revenue, including their region and order count.'

/**
 * An Access-looking query without an error keeps 'convert' and 'example'; another query with an
 * error keeps 'fix' and 'example'. When the query isn't included, nothing is kept.
 */
const fitting = ({ isIncluded, sql, error }: WorkAtHand, suggestions: Suggestion[]): Suggestion[] =>
  suggestions.filter(
    ({ kind }) => isIncluded && (kind === 'convert' ? looksLikeAccessSql(sql) : kind === 'example' || error),
  )

/** Ways to begin a conversation. */
export const suggestOpenings = (work: WorkAtHand): Suggestion[] => {
  // The default stands in for undefined, which is what the work holds without a database.
  const { title, isIncluded, dialect = 'sqlite' } = work
  if (!isIncluded) return [{ kind: 'example', label: `“${EXAMPLE}”`, prompt: EXAMPLE }]
  const language = PROMPT_DIALECT_LABELS[dialect]
  return fitting(work, [
    {
      kind: 'convert',
      label: `Convert MS Access query in ${title} to ${language}`,
      prompt: `Convert this MS Access query in my active editor to valid ${language} using the actual table and column names from the schema.`,
    },
    {
      kind: 'fix',
      label: `Fix the SQL error in ${title}`,
      prompt: `Fix the SQL error in ${title} so it runs cleanly in ${language} against this schema.`,
    },
    {
      kind: 'example',
      label: `“Explain and optimize the active query in ${title}.”`,
      prompt: `Convert or optimize the query in ${title} for ${language}.`,
    },
  ])
}

/** The shorter ones, for a conversation under way. */
export const suggestFollowUps = (work: WorkAtHand): Suggestion[] => {
  const { title, dialect = 'sqlite' } = work
  const language = PROMPT_DIALECT_LABELS[dialect]
  return fitting(work, [
    {
      kind: 'convert',
      label: `Convert Access → ${dialect === 'tsql' ? 'T-SQL' : language}`,
      prompt: `Convert this MS Access query in ${title} to valid ${language} using the real schema.`,
    },
    {
      kind: 'fix',
      label: 'Fix query error',
      prompt: `Fix the SQL error in ${title} for ${language} using the schema.`,
    },
  ])
}
