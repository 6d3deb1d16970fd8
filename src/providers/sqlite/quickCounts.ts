import { letOthersIn } from '@/providers/common/letOthersIn'
import { quoteIdent } from '@/shared/sql/quoting'
import type { SqliteDatabase } from './engine'
import type { CatalogObjects } from './readCatalog'

/** The engine visits so many rows in a fraction of a second. */
const QUICK_VISITS = 5_000_000

/** Steps whose own loops run once, and not for each row of the loops around them. */
const RUNS_ONCE = /^(?:CO-ROUTINE|MATERIALIZE|SCALAR SUBQUERY|LIST SUBQUERY|UNION|INTERSECT|EXCEPT|RIGHT)\b/

/** At the worst, each loop of the plan visits as many rows as the largest table has. */
const endsSoon = (plan: string[], largestTable: number): boolean => {
  if (plan.some((step) => step === 'RECURSIVE STEP' || step.includes(' VIRTUAL TABLE '))) return false
  const findsOneRow = (step: string) => /^SEARCH .*\(rowid=\?\)(?: LEFT-JOIN)?$/s.test(step)
  const loops = plan.filter((step) => /^(?:SCAN|SEARCH) /.test(step) && !findsOneRow(step))
  return largestTable ** (loops.length - plan.filter((step) => RUNS_ONCE.test(step)).length) <= QUICK_VISITS
}

export type Countable = Pick<CatalogObjects, 'tables' | 'views'>

interface QuickCounts {
  counts: Map<string, number>
  /** False when a view was left out that may take longer. */
  isComplete: boolean
}

/** Counts the tables of a small database, and those of its views whose plan promises a quick end. */
export const countQuickly = async (
  database: SqliteDatabase,
  { tables, views }: Countable,
): Promise<QuickCounts> => {
  const counts = new Map<string, number>()
  let isComplete = true
  let largestTable = 1

  await letOthersIn([...tables, ...views], ({ name, kind }) => {
    const sql = `SELECT COUNT(*) FROM ${quoteIdent(name, 'sqlite')}`
    try {
      if (kind === 'view') {
        const plan = database.prepare<[], { detail: string }>(`EXPLAIN QUERY PLAN ${sql}`).all()
        const steps = plan.map(({ detail }) => detail)
        if (!endsSoon(steps, largestTable)) {
          isComplete = false
          return
        }
      }
      const count = database.prepare<[], number>(sql).pluck().get() ?? 0
      counts.set(name, count)
      if (kind === 'table') largestTable = Math.max(largestTable, count)
    } catch {
      // A view of a table that is gone.
    }
  })
  return { counts, isComplete }
}
