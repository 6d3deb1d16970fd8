import type { ValueFormat } from '@/shared/insights/valueFormat'
import type { ClassifiedField } from './classifiedField'
import { tokenizeFieldName } from './fieldNames'

const words = (text: string): ReadonlySet<string> => new Set(text.split(' '))

const COUNT_FIELD_TOKENS = words('count cnt qty quantity num number items units records rows')
const EXPLICIT_CURRENCY_UNIT_TOKENS = words('amount subtotal usd eur gbp dollars cents')
const PERCENT_FIELD_TOKENS = words(
  'rate rates pct percent percentage ratio ratios margin margins discount discounts ctr roi',
)
const CURRENCY_FIELD_TOKENS = words(
  'amount revenue sales price cost costs profit spend income salary budget freight subtotal fee fees payment payments wage wages usd eur gbp',
)

/** How a measure's numbers are written, by its name: the first kind of word that it has decides. */
export const inferNumberFormat = ({ name }: Pick<ClassifiedField, 'name'>): ValueFormat => {
  if (name.includes('%')) return { style: 'percent' }
  const tokens = tokenizeFieldName(name)
  const hasOne = (words: ReadonlySet<string>) => tokens.some((token) => words.has(token))
  if (hasOne(COUNT_FIELD_TOKENS)) return { style: 'auto' }
  if (hasOne(EXPLICIT_CURRENCY_UNIT_TOKENS)) return { style: 'currency' }
  if (hasOne(PERCENT_FIELD_TOKENS)) return { style: 'percent' }
  return { style: hasOne(CURRENCY_FIELD_TOKENS) ? 'currency' : 'auto' }
}
