import {
  DuckDBBlobValue,
  DuckDBTimestampNanosecondsValue,
  DuckDBTimestampTZNanosecondsValue,
  DuckDBTimestampTZValue,
  DuckDBTimestampValue,
  DuckDBTypeId,
  type DuckDBValueConverter,
  JsonDuckDBValueConverter,
} from '@duckdb/node-api'
import { normalizeCellValue } from '@/providers/common/cellValues'
import { toIsoDateTime } from '@/providers/common/toIsoDateTime'
import { toShortestReal } from '@/providers/common/toShortestReal'
import type { CellValue } from '@/shared/data/cellValue'

/** A value as plain JSON. Decimals stay exact texts. */
export const convertValue: DuckDBValueConverter<CellValue> = (value, type, converter) => {
  if (value === null) return null
  switch (type.typeId) {
    case DuckDBTypeId.BIGINT:
    case DuckDBTypeId.UBIGINT:
    case DuckDBTypeId.HUGEINT:
    case DuckDBTypeId.UHUGEINT:
      return normalizeCellValue(value)
    case DuckDBTypeId.BLOB:
      return normalizeCellValue(value instanceof DuckDBBlobValue ? value.bytes : value)
    case DuckDBTypeId.FLOAT:
      return typeof value === 'number' && Number.isFinite(value) ? toShortestReal(value) : String(value)
    case DuckDBTypeId.TIMESTAMP:
    case DuckDBTypeId.TIMESTAMP_S:
    case DuckDBTypeId.TIMESTAMP_MS:
    case DuckDBTypeId.TIMESTAMP_NS:
      return toIsoDateTime(String(value))
    case DuckDBTypeId.TIMESTAMP_TZ:
    case DuckDBTypeId.TIMESTAMP_TZ_NS:
      return toIsoDateTime(String(dropZone(value)))
    case DuckDBTypeId.DECIMAL:
      // Amounts get six decimals where they meet rates. Nobody has asked for the zeros behind their cents.
      return String(value).replace(/(\.(?=\d{6})\d\d\d*?)0+$/, '$1')
    case DuckDBTypeId.DATE:
    case DuckDBTypeId.INTERVAL:
      return String(value)
    default:
      return JsonDuckDBValueConverter(value, type, converter)
  }
}

/** With its zone the client would write the instant in the time of this machine. */
const dropZone = (value: unknown): unknown => {
  if (value instanceof DuckDBTimestampTZValue) return new DuckDBTimestampValue(value.micros)
  return value instanceof DuckDBTimestampTZNanosecondsValue
    ? new DuckDBTimestampNanosecondsValue(value.nanos)
    : value
}
