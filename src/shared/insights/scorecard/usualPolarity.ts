import { readNameWords } from '@/shared/columns/nameWords'
import { wordsOf } from '@/shared/wordsOf'
import type { ScorecardConfig } from './scorecardConfig'
import type { ScorecardPolarity } from './scorecardMetric'

const SPENDING = new Set(
  wordsOf(`cost costs expense expenses expenditure expenditures spend spending spent cout couts frais depense
    depenses gasto gastos gastado coste costes costo costos`),
)
/** They also end other words: "Reisekosten". */
const SPENDING_RE = /(?:kosten|ausgaben?|aufwande?|aufwendungen)$/
/** "Cost savings" are welcome. */
const SAVINGS = new Set(wordsOf('saving savings saved einsparung einsparungen economies ahorro ahorros'))

/** What is told per cost, or after costs, is no cost itself, and neither is the "return on ad spend". */
const RELATION_RE = / (?:per|pro|par|por|after|nach|apres) |return on /

const isSpendingName = (name: string): boolean => {
  const [subject = ''] = readNameWords(name).join(' ').split(RELATION_RE)
  const words = wordsOf(subject)
  const isSpending = words.some((word) => SPENDING.has(word) || SPENDING_RE.test(word))
  return isSpending && !words.some((word) => SAVINGS.has(word))
}

/** Which direction is good for rows that don't tell it themselves. */
export const getUsualPolarity = (
  { polarity, singleQueryBindings }: Pick<ScorecardConfig, 'polarity' | 'singleQueryBindings'>,
  hasBand: boolean,
): ScorecardPolarity => {
  if (polarity) return polarity
  if (hasBand) return 'target_band'
  return isSpendingName(singleQueryBindings?.actualField ?? '') ? 'lower_better' : 'higher_better'
}
