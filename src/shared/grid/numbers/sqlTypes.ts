const INTEGER_NAME = 'u?(tiny|small|medium|big|huge)?int(eger)?\\d*|(small|big)?serial'
const NUMERIC_NAME = `${INTEGER_NAME}|dec|decimal|numeric|number|float\\d*|double(\\s+precision)?|real|binary_float|binary_double|money|smallmoney|currency|fixed`

/** A type may carry its size and, on MySQL, its modifiers: `int(11) unsigned zerofill`. */
const wholeType = (names: string) =>
  new RegExp(`^(${names})(\\s*\\([^)]*\\))?(\\s+(unsigned|signed|zerofill))*$`, 'i')

const NUMERIC_SQL_TYPE_RE = wholeType(NUMERIC_NAME)
const INTEGER_SQL_TYPE_RE = wholeType(INTEGER_NAME)
const MONETARY_SQL_TYPE_RE = /^(money|smallmoney|currency)$/i
const DATE_SQL_TYPE_RE = /^(date|(small)?datetime\w*|timestamp\w*)\b/i
/** The whole name counts: `bit(8)` and `enum('debit')` hold other things. */
const BOOLEAN_SQL_TYPE_RE = /^(bool(ean)?|bit(\(1\))?)$/i

export const isNumericSqlType = (dataType = ''): boolean => NUMERIC_SQL_TYPE_RE.test(dataType.trim())

export const isIntegerSqlType = (dataType = ''): boolean => INTEGER_SQL_TYPE_RE.test(dataType.trim())

export const isMonetarySqlType = (dataType = ''): boolean => MONETARY_SQL_TYPE_RE.test(dataType.trim())

/** By name, or by the number that PostgreSQL gives to its own text types. */
const TEXT_SQL_TYPE_RE =
  /^("?char"?|n?(var)?char2?|character( varying)?|bpchar|(tiny|medium|long)?text|n?clob|string|name|citext|25|1043|1042|19|18)(\s*\([^)]*\))?$/i

export const isTextSqlType = (dataType = ''): boolean => TEXT_SQL_TYPE_RE.test(dataType.trim())

/** With a time or without one. */
export const isDateSqlType = (dataType = ''): boolean => DATE_SQL_TYPE_RE.test(dataType.trim())

export const isBooleanType = (dataType = ''): boolean => BOOLEAN_SQL_TYPE_RE.test(dataType.trim())
