import { formatBytes, formatRowCount } from '@/shared/counts'
import { formatAge } from '@/shared/formatAge'
import { writeNumber } from '@/shared/typedValues'

const BILLION = 1e9
const GB = 1024 ** 3

/** 1.2k, 2.5M, 3.0B: all rows of a database can be many more than those of a table. */
export const formatCompactNumber = (number: number): string =>
  number < BILLION ? formatRowCount(number) : `${writeNumber((number / BILLION).toFixed(1))}B`

export const formatStorageBytes = (bytes: number): string =>
  bytes < GB ? formatBytes(bytes) : `${writeNumber((bytes / GB).toFixed(2))} GB`

export const formatRelativeTime = (iso: string | undefined, now = Date.now()): string => {
  const seconds = (now - Date.parse(iso ?? '')) / 1000
  return seconds >= 45 ? formatAge(seconds) : 'just now'
}

/** More than a row of the widest window shows. */
const LINE_LENGTH = 600

export const onOneLine = (sql: string): string => sql.replace(/\s+/g, ' ').slice(0, LINE_LENGTH)
