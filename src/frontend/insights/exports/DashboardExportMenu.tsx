import { Download } from 'lucide-react'
import { useState } from 'react'
import { useBackground } from '@/frontend/appearance/useBackground'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import type {
  DashboardAnimation,
  TileHandles,
} from '@/frontend/insights/dashboards/motion/useDashboardAnimation'
import { useInsightScope } from '@/frontend/insights/insightScope'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { Button } from '@/frontend/ui/Button'
import { Menu } from '@/frontend/ui/overlay/Menu'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { buildDashboardExportPayload, type DashboardExportFormat } from './dashboardExport'
import { BRIEFCASE_ENTRY, FORMAT_ENTRIES } from './formatEntries'
import { runImageExport } from './imageExport'

const DashboardBriefcase = lazyPart(
  () => import('@/frontend/insights/briefcase/DashboardBriefcase'),
  'DashboardBriefcase',
)

const DONE: Record<DashboardExportFormat, string> = {
  pptx: 'Exported Dashboard PowerPoint (.pptx)',
  pdf: 'Exported Dashboard PDF report (.pdf)',
  png: 'Exported Dashboard PNG image',
  jpg: 'Exported Dashboard JPEG image',
  clipboard: 'Copied dashboard image to clipboard',
}

interface DashboardExportMenuProps {
  dashboard: InsightRecord
  handles: TileHandles
  animation: DashboardAnimation
}

export const DashboardExportMenu = ({ dashboard, handles, animation }: DashboardExportMenuProps) => {
  const { name, tiles = [], dashboardConfig } = dashboard
  const databaseName = useInsightScope().catalog?.databaseName
  const scene = {
    theme: useChartTheme(),
    background: useBackground('dashboard', dashboardConfig?.background),
  }
  const [exporting, setExporting] = useState(false)
  const [briefcaseModalOpen, setBriefcaseModalOpen] = useState(false)

  const handleExportDashboard = async (format: DashboardExportFormat) => {
    const { tileDatasets, crossFilters } = useInsightsStore.getState()
    const shown = { name, databaseName, tiles, tileDatasets, crossFilters, handles }
    setExporting(true)
    await runImageExport(
      () => animation.whileExporting(() => buildDashboardExportPayload(format, shown, scene)),
      { done: DONE[format], failed: 'Dashboard export failed' },
    )
    setExporting(false)
  }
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
            handles={handles}
            animation={animation}
            scene={scene}
            onClose={() => setBriefcaseModalOpen(false)}
          />
        )}
      </AwaitParts>
    </>
  )
}
