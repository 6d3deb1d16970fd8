/*
 * Cleans one tile of a report and supplies the small converters that the payload's other fields
 * share. Plain fields are converted one at a time; charts, pivots and similar blocks are copied
 * through `stripSensitiveKeysDeep`, and map images must pass as raster data URLs. Several
 * converters answer undefined for what they can't use, which leaves the field out or lets a `??`
 * default take over.
 */
import { clamp } from '@/shared/clamp'
import type { BriefcaseGeoStatic } from '@/shared/exports/briefcaseBlocks'
import type { BriefcasePayloadTile } from '@/shared/exports/briefcasePayload'
import { BRIEFCASE_MAX_ROWS_PER_TILE, type BriefcaseCrossFilterRow } from '@/shared/exports/briefcaseTile'
import { sanitizeRasterDataUrl } from '@/shared/exports/safeValues'
import { isRecord } from '@/shared/isRecord'
import { isStored, trimmed, withoutAbsent } from '@/shared/storedValues'
import { isDisallowedKey, stripSensitiveKeysDeep } from './stripSensitiveKeys'

const MAX_MAP_ROWS = 200

export const optionalText = (value: unknown): string | undefined => trimmed(value) || undefined

/**
 * Takes real booleans only: the text `true` counts as absent, not as yes.
 */
export const optionalFlag = (value: unknown): boolean | undefined =>
  typeof value === 'boolean' ? value : undefined

/**
 * Rounds, then clamps: with 120 to 900, a height of 50 becomes 120. Text, NaN and infinity aren't
 * clamped but absent, so the caller can choose its own default.
 */
export const wholeBetween = (value: unknown, min: number, max: number): number | undefined =>
  typeof value === 'number' && Number.isFinite(value) ? clamp(Math.round(value), min, max) : undefined

export const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])

/**
 * Lets the payload leave an empty list out altogether.
 */
export const unlessEmpty = <Item>(items: Item[]): Item[] | undefined => (items.length > 0 ? items : undefined)

/**
 * Null labels go before the conversion, which would turn them into the word `null`. `{ Host: 'db',
 * Year: 2024 }` becomes `{ Year: '2024' }`.
 */
const sanitizeDimensions = (dimensions: unknown): Record<string, string> =>
  Object.fromEntries(
    Object.entries(isRecord(dimensions) ? dimensions : {})
      .filter(([field, label]) => !isDisallowedKey(field) && label !== null && label !== undefined)
      .map(([field, label]) => [field, String(label)]),
  )

/**
 * A value that isn't a finite number counts as 0, even the text `12`, and a missing category
 * becomes empty text. The row limit applies before entries that aren't records are dropped.
 */
const sanitizeCrossFilterRows = (rows: unknown): BriefcaseCrossFilterRow[] | undefined =>
  unlessEmpty(
    listOf(rows)
      .slice(0, BRIEFCASE_MAX_ROWS_PER_TILE)
      .filter(isRecord)
      .map(({ dimensions, category, series, value }) => ({
        dimensions: sanitizeDimensions(dimensions),
        category: String(category ?? ''),
        ...(series !== undefined && { series: String(series) }),
        value: typeof value === 'number' && Number.isFinite(value) ? value : 0,
      })),
  )

const sanitizeGeoStatic = (map: unknown): BriefcaseGeoStatic | undefined => {
  if (!isRecord(map)) return undefined
  const imageDataUrl = sanitizeRasterDataUrl(map.imageDataUrl)
  if (!imageDataUrl) return undefined
  // Filtered first, so only real rows use up the 200 places.
  const rows = listOf(map.summaryRows)
    .filter(isRecord)
    .slice(0, MAX_MAP_ROWS)
    .map((row) => ({ region: String(row.region ?? ''), valueFormatted: String(row.valueFormatted ?? '') }))
  return withoutAbsent({
    imageDataUrl,
    darkImageDataUrl: sanitizeRasterDataUrl(map.darkImageDataUrl),
    alt: optionalText(map.alt),
    caption: optionalText(map.caption),
    placeCount: wholeBetween(map.placeCount, 0, Number.MAX_SAFE_INTEGER),
    summaryRows: unlessEmpty(rows),
  })
}

/**
 * The declared type stays the same, though entries with barred names are gone from the copy.
 */
const sanitizeBlock = <Block>(block: Block | undefined): Block | undefined =>
  block ? stripSensitiveKeysDeep(block) : undefined

export const sanitizeTile = (sent: unknown): BriefcasePayloadTile => {
  // Unlike a tile with unusable fields, a missing one fails the whole export, whose `catch`
  // reports this message.
  if (sent === null || sent === undefined) throw new Error('A tile of the report is missing.')
  // Anything else that is no usable record becomes a tile of defaults: `Visual`, `bar`, 6 columns
  // by 1 row.
  const tile = isStored<BriefcasePayloadTile>(sent) ? sent : {}
  return withoutAbsent({
    id: String(tile.id ?? ''),
    title: String(tile.title ?? 'Visual'),
    subtitle: optionalText(tile.subtitle),
    visualType: tile.visualType ?? 'bar',
    colSpan: wholeBetween(tile.colSpan, 2, 12) ?? 6,
    rowSpan: tile.rowSpan === 2 ? 2 : 1,
    heightPx: wholeBetween(tile.heightPx, 120, 900),
    chartOption: isRecord(tile.chartOption) ? sanitizeBlock(tile.chartOption) : undefined,
    chartWording: sanitizeBlock(tile.chartWording),
    crossFilterRows: sanitizeCrossFilterRows(tile.crossFilterRows),
    kpis: Array.isArray(tile.kpis) ? sanitizeBlock(tile.kpis) : undefined,
    scorecard: sanitizeBlock(tile.scorecard),
    pivot: sanitizeBlock(tile.pivot),
    decomp: sanitizeBlock(tile.decomp),
    calendar: sanitizeBlock(tile.calendar),
    geoStatic: sanitizeGeoStatic(tile.geoStatic),
    dimensionColumn: optionalText(tile.dimensionColumn),
    crossFilterValues: Array.isArray(tile.crossFilterValues) ? tile.crossFilterValues.map(String) : undefined,
    dateBuckets: Array.isArray(tile.dateBuckets) ? sanitizeBlock(tile.dateBuckets) : undefined,
    crossFilterSource: optionalFlag(tile.crossFilterSource),
    crossFilterTarget: optionalFlag(tile.crossFilterTarget),
  })
}
