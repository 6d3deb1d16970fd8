/*
 * Offers the exports of a whole dashboard: image and document formats, and an interactive
 * briefcase. A format entry starts an export that first waits for the insight session, then builds
 * its payload from the tiles shown there, while the button is busy. The briefcase entry only opens
 * a dialog, which gets the same scene as the image exports.
 */
import { Download } from 'lucide-react'
import { useState } from 'react'
import { useBackground } from '@/frontend/appearance/useBackground'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import { useInsightScope } from '@/frontend/insights/insightScope'
import { Button } from '@/frontend/ui/Button'
import { Menu } from '@/frontend/ui/overlay/Menu'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { awaitInsight } from './awaitInsight'
import { buildDashboardExportPayload, type DashboardExportFormat } from './dashboardExport'
import { BRIEFCASE_ENTRY, FORMAT_ENTRIES } from './formatEntries'
import { describeMissing, runImageExport } from './imageExport'
import { listShownTiles } from './shownVisual'

const DashboardBriefcase = lazyPart(
  () => import('@/frontend/insights/briefcase/DashboardBriefcase'),
  'DashboardBriefcase',
)

/**
 * The Record type makes the compiler demand a message for each format that is added.
 */
const DONE: Record<DashboardExportFormat, string> = {
  pptx: 'Exported Dashboard PowerPoint (.pptx)',
  pdf: 'Exported Dashboard PDF report (.pdf)',
  png: 'Exported Dashboard PNG image',
  jpg: 'Exported Dashboard JPEG image',
  clipboard: 'Copied dashboard image to clipboard',
}

export const DashboardExportMenu = ({ dashboard }: { dashboard: InsightRecord }) => {
  // A record without tiles counts as empty, which disables the button.
  const { name, tiles = [], dashboardConfig } = dashboard
  const databaseName = useInsightScope().catalog?.databaseName
  // Both values come from hooks, so they are read during render and handed to the export, which
  // can't call hooks itself.
  const scene = {
    theme: useChartTheme(),
    background: useBackground('dashboard', dashboardConfig?.background),
  }
  const [exporting, setExporting] = useState(false)
  const [briefcaseModalOpen, setBriefcaseModalOpen] = useState(false)

  const handleExportDashboard = async (format: DashboardExportFormat) => {
    // Passed on as a function, so that runImageExport covers the waiting and drawing as well, not
    // just the delivery of the file.
    const build = async () => {
      // The drawing code is imported only on export, and loads while the tiles are awaited.
      const [{ drawVisual }, session] = await Promise.all([import('./drawVisual'), awaitInsight()])
      const { draft, crossFilters } = session
      // Tiles and cross filters come from the awaited session, because the dashboard prop dates
      // from the render in which the user clicked. The name still comes from that prop.
      const visuals = listShownTiles(draft.tiles ?? [], session)
      const shown = { name, databaseName, visuals, crossFilters }
      const request = await buildDashboardExportPayload(format, shown, scene, drawVisual)
      return { request, missing: describeMissing(visuals) }
    }
    setExporting(true)
    await runImageExport(build, { done: DONE[format], failed: 'Dashboard export failed' })
    setExporting(false)
  }
  // The description follows the spread, so formats called without one show none, whatever the
  // shared entry holds.
  const entry = (format: DashboardExportFormat, description?: string) => ({
    ...FORMAT_ENTRIES[format],
    description,
    onSelect: () => handleExportDashboard(format),
  })

  return (
    <>
      <Menu
        align="end"
        trigger={
          <Button menu icon={Download} iconWhen="small" busy={exporting} disabled={tiles.length === 0}>
            {exporting ? 'Exporting…' : 'Export'}
          </Button>
        }
        entries={[
          entry('pptx', '16:9 multi-tile executive deck'),
          entry('pdf', 'Landscape print-ready layout'),
          {
            ...BRIEFCASE_ENTRY,
            description: 'Offline interactive charts & slicers',
            onSelect: () => setBriefcaseModalOpen(true),
          },
          { kind: 'separator' },
          entry('png'),
          entry('jpg'),
          entry('clipboard'),
        ]}
      />
      <AwaitParts>
        {briefcaseModalOpen && (
          <DashboardBriefcase
            dashboard={dashboard}
            scene={scene}
            onClose={() => setBriefcaseModalOpen(false)}
          />
        )}
      </AwaitParts>
    </>
  )
}
