/*
 * Tests how fields get onto the shelves, move between them and leave them, mostly through the
 * captions that a user would read. start() holds one visual's settings; drop, move and place each
 * compute a patch from the current settings and apply it, so later steps build on earlier ones.
 * read() then turns all filled shelves into one string. The tests of removal, readability and
 * missing fields call their functions directly and look at the returned value instead.
 */
import { expect, test } from 'vitest'
import { DATE_HIERARCHY_PARTS, type DatePart } from '@/frontend/insights/studio/fields/dateParts'
import {
  applyVisualPatch,
  type VisualPatch,
  type VisualSettings,
} from '@/frontend/insights/visuals/visualPatch'
import { normalizeDecompConfig } from '@/shared/insights/configs/normalizeDecompConfig'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { fieldOf } from '@/shared/insights/testing/testFields'
import type { VisualType } from '@/shared/insights/visualType'
import { placeField } from './placeField'
import { findField, findMissingFields, getItemsForShelf, type ShelfContext } from './shelfBindings'
import {
  dropField,
  formatPillCaption,
  keepReadable,
  movePill,
  removePill,
  swapScatterAxes,
} from './shelfGestures'
import { getShelvesForVisual, type ShelfId } from './shelfLayouts'

/**
 * The date ranges matter: day lies within 2024, since touches three calendar years, and unread has
 * no range at all. The expected date buckets below differ accordingly.
 */
const fields = [
  ...['A', 'B', 'C', 'D', 'E'].map((name) => fieldOf(name, 'measure')),
  ...['region', 'channel', 'status'].map((name) => fieldOf(name, 'dimension')),
  fieldOf('day', 'date', { minDate: '2024-01-02', maxDate: '2024-11-30' }),
  fieldOf('since', 'date', { minDate: '2023-06-01', maxDate: '2025-02-01' }),
  fieldOf('unread', 'date'),
  fieldOf('city', 'geo', { geoRole: 'city' }),
  fieldOf('country', 'geo', { geoRole: 'country' }),
  fieldOf('lat', 'geo', { geoRole: 'latitude' }),
]

/** A visual whose shelves are worked on as in the studio. */
const start = (visualType: VisualType, more: Partial<VisualSettings> = {}) => {
  // This object is changed in place: apply swaps its settings, so a test that holds on to the
  // context sees the state after each gesture.
  const context: ShelfContext = { fields, settings: { visualType, encoding: { y: [] }, ...more } }
  // Returns the patch as well, so that a test can check what was written, or that nothing was.
  const apply = (patch: VisualPatch | undefined) => {
    if (patch) context.settings = applyVisualPatch(context.settings, patch)
    return patch
  }
  // Looked up once. A patch that changes the visual type doesn't change the shelves that read()
  // and target() use.
  const shelves = getShelvesForVisual(visualType)
  const target = (id: ShelfId, position?: number) => {
    const shelf = shelves.find((shelf) => shelf.id === id)
    // A mistyped or misplaced shelf id fails the test at once instead of passing as a gesture
    // without effect.
    if (!shelf) throw new Error(`No shelf ${id}`)
    return { shelf, position }
  }
  return {
    context,
    apply,
    drop: (id: ShelfId, field: string, position?: number) =>
      apply(dropField({ field }, target(id, position), context)),
    move: (sourceShelf: ShelfId, sourceIndex: number, id: ShelfId, position?: number) =>
      apply(movePill({ sourceShelf, sourceIndex }, target(id, position), context)),
    // A name that isn't in the list is placed as a dimension.
    place: (name: string, part?: DatePart) =>
      apply(placeField(findField(fields, name) ?? fieldOf(name, 'dimension'), context.settings, part)),
    /** "X-Axis: day · Month; Y-Axis: SUM(A), SUM(B)" */
    read: () =>
      shelves
        .flatMap(({ id, label, isMeasureShelf }) => {
          const caption = (item: ShelfItem) =>
            formatPillCaption(item, findField(fields, item.field), isMeasureShelf)
          const captions = getItemsForShelf(id, context.settings).map(caption)
          // Empty shelves are left out, so an expected string also proves that no other shelf
          // holds anything.
          return captions.length > 0 ? [`${label}: ${captions.join(', ')}`] : []
        })
        .join('; '),
  }
}

// The bucket depends on the shelf as well as the field: day becomes Year on a bar's color, Day &
// Year on a calendar and Month on a scorecard. A date without a range gets no bucket. A date on a
// measure shelf is counted, while a scatter chart shows its measure without an aggregate.
test.each<[VisualType, ShelfId, string, string]>([
  ['bar', 'x', 'since', 'X-Axis: since · Month & Year'],
  ['bar', 'x', 'unread', 'X-Axis: unread'],
  ['bar', 'color', 'day', 'Color: day · Year'],
  ['bar', 'y', 'day', 'Y-Axis: COUNT(day)'],
  ['scatter', 'y', 'A', 'Y-Axis: A'],
  ['kpi', 'kpiTrendDate', 'since', 'Trend Date: since · Month & Year'],
  ['pivot_grid', 'pivotColumns', 'since', 'Columns: since · Month & Year'],
  ['decomp', 'decompExplainBy', 'since', 'Explain By: since · Month & Year'],
  ['calendar', 'x', 'day', 'Date: day · Day & Year'],
  ['scorecard', 'scorecardDate', 'day', 'Date: day · Month'],
])('on a %s, %s takes %s as "%s"', (visualType, shelf, field, shown) => {
  const visual = start(visualType)
  visual.drop(shelf, field)
  expect(visual.read()).toBe(shown)
})

// The shelf holds four. E is added at the end, so A falls off the start. A put back at position 1
// gives B, A, C, D, E, and now the end is the far side, so E goes. D is then already there and
// only moves to the front.
test('a full shelf loses the pill at its far end, and one that is there already moves', () => {
  const visual = start('scatter')
  for (const field of 'ABCDE') visual.drop('y', field)
  expect(visual.read()).toBe('Y-Axis: B, C, D, E')
  visual.drop('y', 'A', 1)
  visual.drop('y', 'D', 0)
  expect(visual.read()).toBe('Y-Axis: D, B, A, C')
})

// A position is a gap between pills: for the pill at index 0, the gaps 0 and 1 both mean where it
// already is. A shelf for one item needs no position.
test('a pill that is dropped where it lies writes nothing', () => {
  const visual = start('bar', {
    encoding: { y: [{ field: 'A' }, { field: 'B' }], color: { field: 'region' } },
  })
  expect([
    visual.move('y', 0, 'y', 0),
    visual.move('y', 0, 'y', 1),
    visual.move('color', 0, 'color'),
  ]).toEqual([undefined, undefined, undefined])
})

test.each<[VisualType, ShelfId, ShelfId, string]>([
  ['bar', 'y', 'x', 'X-Axis: A'],
  ['pivot_grid', 'pivotRows', 'pivotColumns', 'Columns: A'],
  ['geo_points', 'geoLat', 'geoLon', 'Longitude: A'],
  ['scorecard', 'scorecardActual', 'scorecardTarget', 'Target: A'],
])('on a %s a pill leaves %s for %s in one patch', (visualType, from, to, shown) => {
  // Since read() skips empty shelves, seeing just the target proves that the source shelf was
  // emptied by the same patch. Scorecard's Target isn't a measure shelf, so the caption there is a
  // plain A.
  const visual = start(visualType)
  visual.drop(from, 'A')
  visual.move(from, 0, to)
  expect(visual.read()).toBe(shown)
})

// The calendar's Value shelf holds one item, but the encoding may carry more from another visual.
// The drop replaces only the first entry, so A, B becomes C, B.
test('measures that a calendar doesn’t show outlast the one it does', () => {
  const visual = start('calendar', { encoding: { y: [{ field: 'A' }, { field: 'B' }] } })
  visual.drop('y', 'C')
  expect(visual.context.settings.encoding.y.map(({ field }) => field)).toEqual(['C', 'B'])
})

// Taking out channel, at index 1, also closes status below it, because that level was opened under
// a channel value. Only region remains; toMatchObject compares array lengths, so a leftover level
// would fail.
test('a tree closes from the level whose field leaves', () => {
  const levels = ['region', 'channel', 'status'].map((field) => ({ field, splitMode: 'manual' }))
  const activePath = levels.map(({ field }, levelIndex) => ({ levelIndex, field, value: 'v' }))
  const decompConfig = normalizeDecompConfig({
    explainByFields: levels,
    expandedDimensions: levels,
    activePath,
  })
  const { context } = start('decomp', { decompConfig })
  // The patch is only inspected here, not applied, so the context keeps its three levels.
  expect(removePill({ sourceShelf: 'decompExplainBy', sourceIndex: 1 }, context).decompConfig).toMatchObject({
    expandedDimensions: [{ field: 'region' }],
    activePath: [{ field: 'region' }],
  })
})

test('ranked bars get a legend with their colours, and months and years stay in order', () => {
  const ranked: InsightEncoding = {
    x: { field: 'region' },
    y: [{ field: 'A' }],
    sortBy: { target: 'y', direction: 'desc' },
    showLegend: false,
  }
  const context: ShelfContext = {
    fields: [...fields, fieldOf('year', 'dimension')],
    settings: { visualType: 'bar', encoding: ranked },
  }
  // Lays the patch over the ranked encoding. To clear the sort, the patch must carry sortBy as
  // undefined; if the key were absent, the old sort would show through and the test would fail.
  const after = (encoding: Partial<InsightEncoding>) => ({
    ...ranked,
    ...keepReadable({ encoding }, context).encoding,
  })
  expect(after({ color: { field: 'status' } })).toMatchObject({ showLegend: true, sortBy: ranked.sortBy })
  expect(after({ x: { field: 'day', dateBucket: 'month' } })).toMatchObject({
    showLegend: false,
    sortBy: undefined,
  })
  // This field is a plain dimension with no date bucket, yet its ranking is dropped too.
  expect(after({ x: { field: 'year' } }).sortBy).toBeUndefined()
})

// Only the first Y field trades places with X; C keeps its position.
test('the axes of a scatter chart change places', () => {
  const visual = start('scatter', { encoding: { x: { field: 'A' }, y: [{ field: 'B' }, { field: 'C' }] } })
  visual.apply(swapScatterAxes(visual.context.settings.encoding))
  expect(visual.read()).toBe('X-Axis: B; Y-Axis: A, C')
})

// Placing differs from dropping when a shelf is full: the newcomer takes the last place, so E
// replaces D and A stays. The same goes for day · Week, which replaces Month as the third level.
// On a line chart, another date replaces the whole drill path. A field that is already there isn't
// added twice, though a tree takes day once per bucket. On the scorecard D ends up in Actual and
// status in Metric, in place of earlier fields.
test.each<[VisualType, string, string]>([
  ['bar', 'region channel status A A', 'X-Axis: region; Y-Axis: AVG(A); Color: channel; Tooltip: status'],
  ['scatter', 'A B C D E', 'Y-Axis: A, B, C, E'],
  ['line', 'day:year day:quarter day:month day:week', 'X-Axis: day · Year, day · Quarter, day · Week'],
  ['line', 'day:year day:quarter since', 'X-Axis: since · Month & Year'],
  ['kpi', 'day since', 'Trend Date: since · Month & Year'],
  ['kpi', 'since:month', 'Trend Date: since · Month'],
  ['pivot_grid', 'region day region status', 'Rows: region, status; Columns: day · Month & Year'],
  ['pivot_grid', 'region since', 'Rows: region; Columns: since · Month & Year'],
  ['decomp', 'since', 'Explain By: since · Month & Year'],
  ['calendar', 'day:year A B city', 'Date: day; Value: AVG(B); Tooltip: city'],
  ['decomp', 'day:year day lat city', 'Explain By: day · Year, day · Month & Year, city'],
  [
    'scorecard',
    'A B C D region channel status',
    'Metric: status; Actual: SUM(D); Target: B; Prior: C; Perspective: channel',
  ],
])('a %s places %s by itself', (visualType, names, shown) => {
  const visual = start(visualType)
  // Splits "day:year" into a field and a date part. Without a colon the part is undefined, and the
  // find below then yields undefined too.
  for (const [name = '', part] of names.split(' ').map((name) => name.split(':'))) {
    visual.place(
      name,
      DATE_HIERARCHY_PARTS.find((known) => known === part),
    )
  }
  expect(visual.read()).toBe(shown)
})

// From a bar, a country switches the visual to a filled map. A visual that is already a map keeps
// its type, so the patch must not mention visualType at all.
test('a place asks for a map, unless there is one', () => {
  expect(start('bar').place('country')).toMatchObject({
    visualType: 'geo_region',
    mapConfig: { mode: 'choropleth' },
  })
  const onMap = start('geo_points').place('city')
  expect(onMap).toMatchObject({ mapConfig: { mode: 'bubbles', locationField: 'city' } })
  expect(onMap).not.toHaveProperty('visualType')
})

test('fields that the rows have lost are found on the shelves and in the active filters', () => {
  const on = (field: string, enabled: boolean) => ({
    id: field,
    field,
    enabled,
    operator: 'is_null' as const,
  })
  // Only A exists in the rows. The size field isn't reported, because a bar has no Size shelf, and
  // neither is __rows__, which stands for no column.
  const encoding = {
    x: { field: 'region' },
    y: [{ field: 'A' }, { field: '__rows__' }],
    size: { field: 'hidden' },
  }
  // region is also on the X-Axis but is listed once; channel is skipped because its filter is off.
  const filters = [on('region', true), on('status', true), on('channel', false)]
  expect(findMissingFields({ visualType: 'bar', encoding, filters }, [{ name: 'A' }])).toEqual([
    'region',
    'status',
  ])
})
