import { Bookmark, ChartColumn, CodeXml, Eye, Table2 } from 'lucide-react'
import type { ReactNode } from 'react'
import { openSource } from '@/frontend/insights/studio/source/openSource'
import type { StudioSource } from '@/frontend/insights/studio/source/studioSource'
import { shownResultSet } from '@/frontend/state/workbench/sql/shownResultSet'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Card } from '@/frontend/ui/Card'
import type { Icon } from '@/frontend/ui/icon'
import { APP_BRANDING } from '@/shared/app/branding'

interface Offer {
  key: string
  icon: Icon
  title: string
  detail?: string
  source: StudioSource
}

const Offers = ({ title, offers }: { title: ReactNode; offers: Offer[] }) =>
  offers.length > 0 && (
    <section className="flex flex-col gap-2">
      <h3 className="font-semibold text-secondary text-sm">{title}</h3>
      <div className="grid grid-cols-[repeat(auto-fill,minmax(200px,1fr))] gap-2">
        {offers.map(({ key, source, ...card }) => (
          <Card key={key} size="small" {...card} onClick={() => openSource(source)} />
        ))}
      </div>
    </section>
  )

const useResults = (): Offer[] => {
  const sqlTabs = useWorkbenchStore((state) => state.sqlTabs)
  return sqlTabs.flatMap((tab): Offer[] => {
    const resultSet = shownResultSet(tab)
    if (!resultSet?.columns.length) return []
    const { id: key, title } = tab
    const detail = `${resultSet.rows.length.toLocaleString()} rows`
    return [{ key, title, detail, icon: CodeXml, source: { kind: 'result', tab, resultSet } }]
  })
}

/** What can be charted, while nothing is. */
export const StarterState = () => {
  const savedQueries = useWorkbenchStore((state) => state.savedQueries)
  const catalog = useWorkbenchStore((state) => state.catalog)
  const results = useResults()
  const tables = [...(catalog?.tables ?? []), ...(catalog?.views ?? [])]
  return (
    <div className="h-full overflow-y-auto">
      <div className="mx-auto flex min-h-full max-w-3xl flex-col justify-center gap-6 px-6 py-8">
        <header className="grid justify-items-center gap-1 text-center">
          <span className="mb-2 grid size-10 place-items-center rounded-xl border border-line bg-subtle text-accent">
            <ChartColumn className="size-5" />
          </span>
          <h2 className="font-semibold text-xl">{APP_BRANDING.productName} Vuzuveru</h2>
          <p className="max-w-lg text-pretty text-secondary">
            Pick any saved query, table, or view—or drag one from the left sidebar—to build interactive
            charts.
          </p>
        </header>
        <Offers title="Active SQL Results" offers={results.slice(0, 4)} />
        <Offers
          title={`Saved Queries (${savedQueries.length})`}
          offers={savedQueries.slice(0, 6).map((query) => ({
            key: query.id,
            icon: Bookmark,
            title: query.name,
            source: { kind: 'savedQuery', query },
          }))}
        />
        <Offers
          title={`Tables & Views from ${catalog?.databaseName || 'Active Database'}`}
          offers={tables.slice(0, 6).map((table) => ({
            key: table.fullName,
            icon: table.kind === 'view' ? Eye : Table2,
            title: table.name,
            source: { kind: 'table', table },
          }))}
        />
      </div>
    </div>
  )
}
