import { buildInsightRecord } from '@/backend/insights/buildInsightRecord'
import { normalizeEncoding, normalizeFilters } from '@/backend/insights/normalizeDefinition'
import { normalizeInsightRecord } from '@/backend/insights/normalizeInsightRecord'
import { isPresent, textOf } from '@/backend/projects/format/portableValues'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { InsightDefinition } from '@/shared/insights/insightDefinition'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightSource } from '@/shared/insights/insightSource'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { isRecord } from '@/shared/isRecord'
import { hasTables } from './readRecords'
import { refuseUnless } from './refusal'

// The types below are the file's claim. What lists, shelves and the grid of tiles lean on is made true here.

const textOrEmpty = (value: unknown): string => (typeof value === 'string' ? value : '')

const readSource = (source: InsightSource): InsightSource => {
  const maxRows = Number.isFinite(source.maxRows) ? source.maxRows : undefined
  switch (source.kind) {
    case 'table': {
      const { kind, schema, tableName, fullName } = source
      return {
        kind,
        schema: textOrEmpty(schema),
        tableName: textOrEmpty(tableName),
        fullName: textOrEmpty(fullName),
        maxRows,
      }
    }
    case 'saved_query':
      return {
        kind: source.kind,
        savedQueryId: textOrEmpty(source.savedQueryId),
        nameSnapshot: textOrEmpty(source.nameSnapshot),
        sqlSnapshot: textOrEmpty(source.sqlSnapshot),
        maxRows,
      }
    case 'wizard': {
      const queryGraphIr = hasTables(source.queryGraphIr) ? source.queryGraphIr : undefined
      return {
        kind: source.kind,
        sql: textOrEmpty(source.sql),
        title: textOf(source.title),
        queryGraphIr,
        maxRows,
      }
    }
    default:
      return { kind: 'sql', sql: textOrEmpty(source.sql), title: textOf(source.title), maxRows }
  }
}

const namesField = (entry: unknown): boolean => isRecord(entry) && typeof entry.field === 'string'

const isShelfItem = (item: ShelfItem | undefined): boolean =>
  namesField(item) &&
  [item?.alias, item?.aggregation, item?.dateBucket].every((text) => typeof (text ?? '') === 'string')

const readEncoding = (raw: InsightEncoding): InsightEncoding => {
  const encoding = normalizeEncoding(raw)
  for (const shelf of ['x', 'color', 'size', 'kpiComparison', 'kpiTrendDate'] as const) {
    if (!isShelfItem(encoding[shelf])) delete encoding[shelf]
  }
  for (const shelf of ['y', 'xLevels', 'tooltip', 'pivotRows', 'pivotColumns'] as const) {
    const items = encoding[shelf]
    if (Array.isArray(items)) encoding[shelf] = items.filter(isShelfItem)
    else delete encoding[shelf]
  }
  return encoding
}

const readDefinition = ({ source, encoding, filters, mapConfig }: InsightDefinition): InsightDefinition => ({
  source: readSource(source),
  encoding: readEncoding(encoding),
  filters: normalizeFilters(filters).filter(
    (filter) => namesField(filter) && Array.isArray(filter.values ?? []),
  ),
  mapConfig: isRecord(mapConfig) ? mapConfig : undefined,
})

const isTile = (tile: unknown): boolean =>
  isRecord(tile) && isPresent(tile.visualType) && [tile.source, tile.encoding, tile.layout].every(isRecord)

const readTile = (tile: DashboardTile, index: number): DashboardTile => ({
  ...tile,
  ...readDefinition(tile),
  id: textOf(tile.id) ?? `tile-${index + 1}`,
  title: textOrEmpty(tile.title),
  sourceInsightId: textOf(tile.sourceInsightId),
})

export const readInsight = (raw: unknown, index: number): InsightRecord => {
  const nth = `Insight #${index + 1}`
  refuseUnless(isRecord(raw), `${nth} must be an object.`)
  for (const member of ['id', 'connectionId', 'visualType']) {
    refuseUnless(isPresent(raw[member]), `${nth} is missing a valid ${member}.`)
  }
  const insight = normalizeInsightRecord(raw)
  refuseUnless(insight, `${nth} is missing a valid source.`)
  const { id, createdAt, updatedAt, description, tiles, fieldOverrides } = insight
  const input = {
    ...insight,
    ...readDefinition(insight),
    description: textOf(description),
    tiles: Array.isArray(tiles) ? tiles.filter(isTile).map(readTile) : undefined,
    fieldOverrides:
      isRecord(fieldOverrides) && Object.values(fieldOverrides).every(isRecord) ? fieldOverrides : undefined,
  }
  return { ...buildInsightRecord(id, input, undefined), createdAt, updatedAt }
}
