import type { SqlDialect } from '@/shared/data/sqlDialect'
import { applySqlRowLimit } from './applySqlRowLimit'

interface RowLimitChoice {
  /** The tab's text, with the new number where it carries a limit itself. */
  text: string
  modified: boolean
  run: { sql: string; isSelection: boolean }
}

/**
 * What another row limit does to a tab whose rows are shown. After the run of a selection only that
 * selection runs again: the rest of the text may hold statements that the user did not run.
 */
export const chooseRowLimit = (
  text: string,
  ranSelection: string | undefined,
  limit: number,
  dialect?: SqlDialect,
): RowLimitChoice => {
  const { sql, modified } = applySqlRowLimit(text, limit, dialect)
  const selection = ranSelection?.trim() ? applySqlRowLimit(ranSelection, limit, dialect).sql : undefined
  return { text: sql, modified, run: { sql: selection ?? sql, isSelection: selection !== undefined } }
}
