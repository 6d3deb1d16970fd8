import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import { isIntegerSqlType, isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { wordsOf } from '@/shared/wordsOf'
import { tokenizeFieldName } from './fieldNames'

/*
 * What a column may stand for, as far as its name and its type tell. Whatever proposes a column asks here, so that
 * no guess adds up keys or takes a number for a date.
 */

const END_LIKE_ID = new Set(
  wordsOf('bid valid invalid void grid solid fluid liquid rapid hybrid covid humid acid aid'),
)

/** It tells rows apart instead of describing them. */
export const isKeyName = (name: string): boolean => {
  const last = tokenizeFieldName(name).at(-1) ?? ''
  return last === 'key' || (last.endsWith('id') && !last.endsWith('paid') && !END_LIKE_ID.has(last))
}

const LONG_TEXT_NAME_RE = /email|phone|url|notes?|description/i

/** Grouped by it, nearly every row would stand alone. */
export const tellsRowsApart = (name: string): boolean => isKeyName(name) || LONG_TEXT_NAME_RE.test(name)

const NUMBERED_NAME_RE =
  /^(?:(?:fiscal_?)?year|fy|(?:quarter|month|week)(?:_?num(?:ber)?)?|iso_?week|week_?of_?year|day(?:_?of_?(?:week|month|year))?|dow|doy|hour|minute|phone(?:_?number)?|(?:(?:item|product)_?)?code|sku|(?:account|order|invoice)_?num(?:ber)?)$/i
/** The last two end "ReportsTo" and "CreatedBy". */
const LABEL_WORDS = new Set(
  wordsOf('number code sku lat latitude lon lng longitude zip zipcode postcode fips to by'),
)

/** Numbers under such a name stand for something instead of measuring it. */
export const isLabelName = (name: string): boolean =>
  isKeyName(name) ||
  NUMBERED_NAME_RE.test(name) ||
  LABEL_WORDS.has(tokenizeFieldName(name).at(-1) ?? '') ||
  /postal_?code$/i.test(name)

const FLAG_WORDS = new Set(wordsOf('flag active enabled disabled discontinued deleted archived verified'))

/** Whether the column's ones and zeros mean yes and no. */
export const isFlagName = (name: string): boolean => {
  const words = tokenizeFieldName(name)
  return words[0] === 'is' || words[0] === 'has' || FLAG_WORDS.has(words.at(-1) ?? '')
}

const RELATIVE_YEAR_WORDS = new Set(wordsOf('this last prior previous current per'))

/** "EnrollYear" and "YearBuilt", but not the sales that "ThisYear" may hold. */
export const isYearName = (name: string): boolean => {
  const words = tokenizeFieldName(name)
  return (
    (words[0] === 'year' || words.at(-1) === 'year') && !words.some((word) => RELATIVE_YEAR_WORDS.has(word))
  )
}

type TypedColumn = Pick<CatalogColumn, 'name' | 'dataType'>

/** A number that can be added up or averaged. */
export const mayBeMeasure = (column: TypedColumn & Partial<CatalogColumn>): boolean => {
  const { name, dataType, isPrimaryKey, isForeignKey } = column
  return (
    isNumericSqlType(dataType) &&
    !isPrimaryKey &&
    !isForeignKey &&
    !isLabelName(name) &&
    !isFlagName(name) &&
    !(isIntegerSqlType(dataType) && isYearName(name))
  )
}

const AVERAGED_WORDS = new Set(
  wordsOf('avg average mean median pct percent percentage rate rates ratio price score rating index'),
)

/** The total of prices or percentages says nothing. */
export const guessAggregation = (name: string): 'SUM' | 'AVG' =>
  tokenizeFieldName(name).some((word) => AVERAGED_WORDS.has(word)) ? 'AVG' : 'SUM'

/** Not a mere time of day, nor a span of days. */
export const isDateType = (dataType: string): boolean =>
  /date|timestamp/i.test(dataType) && !/range|\[\]/i.test(dataType)

const TEXT_TYPE_RE = /char|text|string|^$/i
/** For a name's words, joined by underscores. */
const DATE_NAME_RE =
  /(?<!up|man|vali|candi)date$|datetime$|timestamp$|^date_|_(?:at|on)$|^(?:created|updated)$/

/** Some sources keep their dates as texts; then the name tells. A number never counts as a date. */
export const mayBeDate = ({ name, dataType }: TypedColumn): boolean =>
  isDateType(dataType) ||
  (TEXT_TYPE_RE.test(dataType) && DATE_NAME_RE.test(tokenizeFieldName(name).join('_')))
