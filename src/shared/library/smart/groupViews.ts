/*
 * Sorts views into buckets by schema, by shared first word, or by purpose. The automatic strategy
 * takes schemas if the views span several; otherwise it picks out reporting and lookup views by
 * name and leaves the rest to the grouping by first word.
 */
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { bySchema, spansSchemas } from './bySchema'
import { containing, rootOf, titleCaseWord } from './nameWords'
import { type BucketDraft, findSharedKeys, makeBuckets, sortByKey } from './smartBucket'

const VIEW_PREFIX_RE = /^(?:vw|v|view|viw)_/i
const VIEW_REPORTING_RE =
  containing(`report summary analytics dashboard metric stats kpi monthly quarterly annual
  daily weekly total rollup revenue sales forecast trend`)
const VIEW_ACTIVE_LOOKUP_RE = containing(
  'active current lookup list ref valid open enabled available directory catalog',
)

const nameOf = (view: CatalogTable): string => view.name.replace(VIEW_PREFIX_RE, '')

const byPrefix = (views: readonly CatalogTable[]): BucketDraft<CatalogTable>[] => {
  // Receives only the leftovers when called from "byPurpose", so views already placed there do not
  // help to form a shared root.
  const roots = findSharedKeys(views, (view) => rootOf(nameOf(view)))
  return sortByKey(
    views,
    (view) => roots.get(view),
    (root) => ({ label: `${titleCaseWord(root)} Views`, icon: 'database' }),
    { label: 'Other Views', icon: 'folder' },
  )
}

const byPurpose = (views: readonly CatalogTable[]): BucketDraft<CatalogTable>[] => {
  const isReport = (view: CatalogTable) => VIEW_REPORTING_RE.test(nameOf(view))
  const isLookup = (view: CatalogTable) => VIEW_ACTIVE_LOOKUP_RE.test(nameOf(view))
  // Reports are taken out first, so that a view matching both patterns appears once:
  // "vw_ActiveSales" is a report because of "sales", despite "active".
  const others = views.filter((view) => !isReport(view))
  return [
    { label: 'Reporting & Summary', icon: 'trending-up', items: views.filter(isReport) },
    { label: 'Active & Lookup Views', icon: 'layers', items: others.filter(isLookup) },
    ...byPrefix(others.filter((view) => !isLookup(view))),
  ]
}

export const groupViews = (views: readonly CatalogTable[], strategy?: string) =>
  makeBuckets('views', strategy, {
    auto: () => (spansSchemas(views) ? bySchema(views) : byPurpose(views)),
    schema: () => bySchema(views),
    prefix: () => byPrefix(views),
  })
