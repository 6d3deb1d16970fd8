import { wordsOf } from '@/shared/wordsOf'
import type { GridNumberOptions } from './gridNumberOptions'
import { tokenizeColumnName } from './tokenizeColumnName'

const ID_SUFFIX_TOKENS = new Set(wordsOf('id pk fk uid uuid guid oid rowid key rn'))
const ID_PREFIX_TOKENS = new Set(wordsOf('id pk fk'))
const CODE_OR_REF_SUFFIX_TOKENS = new Set(
  wordsOf(`
    code num number no seq sequence port ext extension pin version build revision rev zip zipcode postal
    postalcode postcode
  `),
)
const CALENDAR_EXACT_TOKENS = new Set(wordsOf('year yr fy quarter qtr month week day'))
const CALENDAR_SUFFIX_TOKENS = new Set(wordsOf('quarter qtr month week day'))
const YEAR_TOKENS = new Set(wordsOf('year yr fy'))
const TIME_WINDOW_PREPOSITIONS = new Set(
  wordsOf('per last this prior prev previous next ytd mtd qtd to over past'),
)
const METRIC_LEAD_TOKENS = new Set(
  wordsOf(`
    total sum avg average mean median min max count cnt revenue sales profit cost amount spend budget income
    expense qty quantity units volume
  `),
)
const ALWAYS_RAW_ANYWHERE_TOKENS = new Set(
  wordsOf(`
    zip zipcode postal postalcode postcode zcta fips
    phone telephone fax mobile
    ssn ein tin itin isbn issn upc ean sku vin npi iban swift barcode passcode ipv4 asn
    latitude longitude lat lon lng
    yyyy yyyymm yyyymmdd yearmonth yearweek isoweek dayofweek dayofyear dayofmonth epoch unixtime timestamp
  `),
)

/** English words that end in "id" and name no identifier. */
const NON_ID_ENGLISH_SUFFIXES = wordsOf(`
  paid bid valid void grid solid liquid fluid acid rapid humid rigid vivid hybrid mid kid lid aid raid maid
  laid said android steroid pyramid thyroid asteroid tabloid
`)
const CONCAT_REF_SUFFIXES = wordsOf(`
  zipcode postalcode postcode rownum ordernum invoicenum accountnum acctnum phonenum linenum seqnum batchnum
  lotnum partnum refnum docnum checknum ticketnum number
`)

const SQL_DATE_PART_EXPR_RE =
  /^\s*(year|month|week|isoweek|quarter|day|dayofweek|dayofmonth|dayofyear|datepart|date_part|extract|strftime)\s*\(/i

/** `customerid` */
const looksLikeConcatenatedId = (token: string): boolean =>
  token.length >= 4 && token.endsWith('id') && !NON_ID_ENGLISH_SUFFIXES.some((word) => token.endsWith(word))

/** `countrycode`, `ordernumber` */
const looksLikeConcatenatedCodeOrRef = (token: string): boolean =>
  (token.length > 4 && token.endsWith('code') && token !== 'encode' && token !== 'decode') ||
  CONCAT_REF_SUFFIXES.some((ending) => token.length > ending.length && token.endsWith(ending))

/** `fiscalyear` */
const looksLikeConcatenatedYear = (token: string): boolean => token.length > 4 && token.endsWith('year')

/** `revenue_per_year` counts something within a year, `order_year` names one. */
const isTimeWindowMetric = (tokens: string[]): boolean =>
  METRIC_LEAD_TOKENS.has(tokens[0] ?? '') || tokens.some((token) => TIME_WINDOW_PREPOSITIONS.has(token))

/** Names of identifiers, codes, phone numbers, places and years. */
const namesLabels = (columnName: string): boolean => {
  if (SQL_DATE_PART_EXPR_RE.test(columnName)) return true
  const tokens = tokenizeColumnName(columnName)
  const [first] = tokens
  const last = tokens.at(-1)
  if (first === undefined || last === undefined) return false
  if (
    ID_SUFFIX_TOKENS.has(last) ||
    ID_PREFIX_TOKENS.has(first) ||
    looksLikeConcatenatedId(last) ||
    CODE_OR_REF_SUFFIX_TOKENS.has(last) ||
    looksLikeConcatenatedCodeOrRef(last) ||
    tokens.some((token) => ALWAYS_RAW_ANYWHERE_TOKENS.has(token))
  )
    return true
  if (tokens.length === 1 && (CALENDAR_EXACT_TOKENS.has(last) || looksLikeConcatenatedYear(last))) return true
  const namesTime =
    CALENDAR_SUFFIX_TOKENS.has(last) ||
    tokens.some((token) => YEAR_TOKENS.has(token) || looksLikeConcatenatedYear(token))
  return namesTime && !isTimeWindowMetric(tokens)
}

/** Whether the column's numbers are shown raw, because they are labels and count nothing. */
export const shouldSuppressNumberGrouping = (
  columnName: string,
  { dataType = '', isPrimaryKey, isForeignKey, isIdentity }: GridNumberOptions = {},
): boolean =>
  Boolean(isPrimaryKey || isForeignKey || isIdentity) || /^year\b/i.test(dataType) || namesLabels(columnName)
