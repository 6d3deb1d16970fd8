/*
 * Guesses from the words of a measure's name whether its numbers are money, percentages or plain.
 * Names often mix the kinds, so the order of the checks matters.
 */
import type { ValueFormat } from '@/shared/insights/valueFormat'
import { wordsOf } from '@/shared/wordsOf'
import type { ClassifiedField } from './classifiedField'
import { tokenizeFieldName } from './fieldNames'

const COUNT_FIELD_TOKENS = new Set(wordsOf('count cnt qty quantity num number items units records rows'))
const EXPLICIT_CURRENCY_UNIT_TOKENS = new Set(wordsOf('amount subtotal usd eur gbp dollars cents'))
const PERCENT_FIELD_TOKENS = new Set(
  wordsOf('rate rates pct percent percentage ratio ratios margin margins discount discounts ctr roi'),
)
const CURRENCY_FIELD_TOKENS = new Set(
  wordsOf(`
    amount revenue sales price cost costs profit spend income salary budget freight subtotal fee fees payment
    payments wage wages usd eur gbp
  `),
)

/** How a measure's numbers are written, by its name: the first kind of word that it has decides. */
export const inferNumberFormat = ({ name }: Pick<ClassifiedField, 'name'>): ValueFormat => {
  if (name.includes('%')) return { style: 'percent' }
  const tokens = tokenizeFieldName(name)
  const hasOne = (words: Set<string>) => tokens.some((token) => words.has(token))
  // Counts go first: "sales_count" is a number of sales, not money.
  if (hasOne(COUNT_FIELD_TOKENS)) return { style: 'auto' }
  // A named unit outweighs a share: "discount_amount" is money, though "discount" alone means
  // percent.
  if (hasOne(EXPLICIT_CURRENCY_UNIT_TOKENS)) return { style: 'currency' }
  // Shares go before the wider money words, so "profit_margin" is a percentage.
  if (hasOne(PERCENT_FIELD_TOKENS)) return { style: 'percent' }
  return { style: hasOne(CURRENCY_FIELD_TOKENS) ? 'currency' : 'auto' }
}
