import { type NormalizedCell, normalizeCellForDuckDb } from './normalizeCellForDuckDb'
import { isInt64, parseBigIntString, parseDoubleString } from './numberTexts'

export type DuckDbColumnType = 'BIGINT' | 'DOUBLE' | 'BOOLEAN' | 'VARCHAR'

const DECLARED_TYPES: readonly [RegExp, DuckDbColumnType][] = [
  [/\b(?:BOOL|BOOLEAN|BIT)\b/i, 'BOOLEAN'],
  [/\b(?:DOUBLE|FLOAT|REAL|DECIMAL|NUMERIC|MONEY|SMALLMONEY|NUMBER)\b/i, 'DOUBLE'],
  [/\b(?:BIGINT|INT|INTEGER|SMALLINT|TINYINT|MEDIUMINT|SERIAL|BIGSERIAL|INT2|INT4|INT8)\b/i, 'BIGINT'],
]

export const mapSourceTypeToDuckDbType = (declaredType = ''): DuckDbColumnType =>
  DECLARED_TYPES.find(([pattern]) => pattern.test(declaredType))?.[1] ?? 'VARCHAR'

/** What a value asks of its column. Only a declared type makes a number of a text. */
const findNeededType = (
  value: Exclude<NormalizedCell, null>,
  declared: DuckDbColumnType | undefined,
): DuckDbColumnType => {
  switch (typeof value) {
    case 'boolean':
      return 'BOOLEAN'
    case 'bigint':
      return isInt64(value) ? 'BIGINT' : 'VARCHAR'
    case 'number':
      return Number.isSafeInteger(value) ? 'BIGINT' : 'DOUBLE'
    default:
      if (declared === 'BIGINT' && parseBigIntString(value) !== null) return 'BIGINT'
      return (declared === 'BIGINT' || declared === 'DOUBLE') && parseDoubleString(value) !== null
        ? 'DOUBLE'
        : 'VARCHAR'
  }
}

/** The narrowest type that holds every value. A column without values takes its declared type. */
export const inferDuckDbType = (values: readonly unknown[], declaredType?: string): DuckDbColumnType => {
  const declared = declaredType?.trim() ? mapSourceTypeToDuckDbType(declaredType) : undefined
  const needed = new Set<DuckDbColumnType>()
  for (const raw of values) {
    const value = normalizeCellForDuckDb(raw)
    if (value === null || value === '') continue
    needed.add(findNeededType(value, declared))
    if (needed.has('VARCHAR')) return 'VARCHAR'
  }
  if (needed.size === 0) return declared ?? 'VARCHAR'
  if (needed.has('BOOLEAN')) return needed.size === 1 ? 'BOOLEAN' : 'VARCHAR'
  return needed.has('DOUBLE') ? 'DOUBLE' : 'BIGINT'
}
