import { buildInsightRecord } from '@/backend/insights/buildInsightRecord'
import { normalizeEncoding, normalizeFilters } from '@/backend/insights/normalizeDefinition'
import { normalizeInsightRecord } from '@/backend/insights/normalizeInsightRecord'
import { isPresent, textOf } from '@/backend/projects/format/portableValues'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { InsightDefinition } from '@/shared/insights/insightDefinition'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightSource } from '@/shared/insights/insightSource'
import { isRecord } from '@/shared/isRecord'
import { hasTables } from './readRecords'
import { refuseUnless } from './refusal'

// The types below are the file's claim. What lists, shelves and the grid of tiles lean on is made true here.

const isText = (value: unknown): boolean => typeof value === 'string'
const isScalar = (value: unknown): boolean => !isRecord(value) && !Array.isArray(value)
const isListOf = (fits: (element: unknown) => boolean) => (value: unknown) =>
  Array.isArray(value) && value.every(fits)

/** What a member must hold, by its name. */
const MEMBER_KINDS: [name: RegExp, fits: (value: unknown) => boolean][] = [
  [/(?:Field|Role|Code|Id|Color|Name|Label|Snapshot|Suffix)$/, isText],
  [/^(?:field|alias|aggregation|dateBucket|style|scope|mode|basemap|name|owner|note|polarity)$/, isText],
  [/Px$|^decimals$/, Number.isFinite],
  [/^show[A-Z]/, (value) => typeof value === 'boolean'],
  [/^(?:value|min|max)$/, isScalar],
  [/^values$/, isListOf(isScalar)],
  [/^filters$/, isListOf(isRecord)],
  [/(?:Config|Options|Overlay|Format)$|^(?:format|viewport|seriesColors)$/, isRecord],
]
const NEEDED_TEXT_MEMBER_RE = /^(?:id|column|operator|valueField|cellA1)$/
/** Their members are named by the user, or examined where they are used. */
const FOREIGN_MEMBER_RE = /^(?:seriesColors|rowOverrides|fieldOverrides|queryGraphIr|queryBuilderState)$/

/** In the settings of every visual, at any depth. */
const dropMisfits = (value: unknown): void => {
  if (Array.isArray(value)) value.forEach(dropMisfits)
  if (!isRecord(value)) return
  for (const [name, member] of Object.entries(value)) {
    if (NEEDED_TEXT_MEMBER_RE.test(name)) value[name] = textOrEmpty(member)
    else if (MEMBER_KINDS.some(([pattern, fits]) => pattern.test(name) && !fits(member))) delete value[name]
    else if (!FOREIGN_MEMBER_RE.test(name)) dropMisfits(member)
  }
}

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

const readEncoding = (raw: InsightEncoding): InsightEncoding => {
  const encoding = normalizeEncoding(raw)
  for (const shelf of ['x', 'color', 'size', 'kpiComparison', 'kpiTrendDate'] as const) {
    if (!namesField(encoding[shelf])) delete encoding[shelf]
  }
  for (const shelf of ['y', 'xLevels', 'tooltip', 'pivotRows', 'pivotColumns'] as const) {
    const items = encoding[shelf]
    if (Array.isArray(items)) encoding[shelf] = items.filter(namesField)
    else delete encoding[shelf]
  }
  return encoding
}

const readDefinition = ({ source, encoding, filters }: InsightDefinition): InsightDefinition => ({
  source: readSource(source),
  encoding: readEncoding(encoding),
  filters: normalizeFilters(filters).filter(namesField),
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
  const stored = normalizeInsightRecord(raw)
  refuseUnless(stored, `${nth} is missing a valid source.`)
  // A copy: the checksum is yet to be taken of what the file holds.
  const insight = structuredClone(stored)
  dropMisfits(insight)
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
