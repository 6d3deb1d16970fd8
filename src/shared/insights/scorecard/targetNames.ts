import { readNameWords } from '@/shared/columns/nameWords'
import { wordsOf } from '@/shared/wordsOf'

const GOAL_RE = /target|budget|goal|quota/i
const OTHER_WORDS = new Set(
  wordsOf(`plan plans planned benchmark benchmarks threshold thresholds kpi kpis soll ziel ziele vorgabe vorgaben
    objectif objectifs prevu objetivo objetivos previsto presupuesto`),
)

/** The name says outright that it holds figures to be reached. */
export const isGoalName = (name: string): boolean => GOAL_RE.test(name)

/** Whole words count: "Plants" are no plans. */
export const isTargetName = (name: string): boolean =>
  isGoalName(name) || readNameWords(name).some((word) => OTHER_WORDS.has(word))

/** Beside a "Haben", a "Soll" holds debits: nothing that is to be reached. */
export const isCreditName = (name: string): boolean => readNameWords(name).includes('haben')
