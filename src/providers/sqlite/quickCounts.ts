import { quoteIdent } from '@/shared/sql/quoting'
import type { SqliteDatabase } from './engine'
import type { CatalogObjects } from './readCatalog'

export type Countable = Pick<CatalogObjects, 'tables' | 'views'>

/** The program stands still while it counts here. */
const QUICK_MS = 50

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

export interface QuickCounts {
  counts: Map<string, number>
  /** Nothing is left that may take longer. */
  isComplete: boolean
}

/** Counts the tables of a small database, and those of its views whose plan promises a quick end. */
export const countQuickly = (database: SqliteDatabase, { tables, views }: Countable): QuickCounts => {
  const deadline = performance.now() + QUICK_MS
  const counts = new Map<string, number>()
  let isComplete = true

  const count = (name: string, isQuick: (plan: string[]) => boolean) => {
    const sql = `SELECT COUNT(*) FROM ${quoteIdent(name, 'sqlite')}`
    try {
      const steps = database.prepare<[], { detail: string }>(`EXPLAIN QUERY PLAN ${sql}`).all()
      if (performance.now() > deadline || !isQuick(steps.map(({ detail }) => detail))) isComplete = false
      else counts.set(name, database.prepare<[], number>(sql).pluck().get() ?? 0)
    } catch {
      // A view of a table that is gone.
    }
  }
  for (const { name } of tables) count(name, () => true)
  const largestTable = Math.max(1, ...counts.values())
  for (const { name } of views) count(name, (plan) => endsSoon(plan, largestTable))
  return { counts, isComplete }
}
