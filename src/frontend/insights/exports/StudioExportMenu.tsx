/*
 * Offers the exports of the single insight in the studio. Image and document formats wait for the
 * session, draw the visual and go through runImageExport. The data export waits for the same
 * session, but turns it into a table and hands that to the workbench's export dialog. Both share
 * one busy flag, while the briefcase opens a dialog of its own without touching it.
 */
import { Download, FileSpreadsheet } from 'lucide-react'
import { type RefObject, useState } from 'react'
import { useBackground } from '@/frontend/appearance/useBackground'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import type { VisualExportHandle } from '@/frontend/insights/charts/visualExportHandle'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { hasOwnMetrics } from '@/frontend/insights/visuals/scorecard/scorecardType'
import { reportFailure } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Menu } from '@/frontend/ui/overlay/Menu'
import type { InsightExportFormat } from '@/shared/exports/insightExport'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { VisualType } from '@/shared/insights/visualType'
import { awaitInsight } from './awaitInsight'
import { BRIEFCASE_ENTRY, FORMAT_ENTRIES } from './formatEntries'
import { isDiagram, runImageExport } from './imageExport'
import { showInsight } from './shownVisual'
import { buildDataExport, buildVisualExportPayload } from './studioExport'

const StudioBriefcase = lazyPart(
  () => import('@/frontend/insights/briefcase/StudioBriefcase'),
  'StudioBriefcase',
)

const DONE: Record<InsightExportFormat, string> = {
  pptx: 'Exported PowerPoint slide (.pptx)',
  pdf: 'Exported PDF report (.pdf)',
  png: 'Exported HiDPI PNG image',
  jpg: 'Exported JPEG image',
  svg: 'Exported SVG vector graphic',
  clipboard: 'Copied image to clipboard',
}

/**
 * Only visuals whose data has a name of its own are listed; the others fall back to the general
 * label in the menu.
 */
const DATA_LABELS: Partial<Record<VisualType, string>> = {
  pivot_grid: 'Export Pivot Data (XLSX / CSV)…',
  decomp: 'Export Tree Branches (XLSX / CSV)…',
  calendar: 'Export Daily Activity (XLSX / CSV)…',
  scorecard: 'Export Scorecard KPIs (XLSX / CSV)…',
}

interface StudioExportMenuProps {
  draft: InsightRecord
  /**
   * The ref is empty while no visual has registered its handle, so whoever reads it must cope with
   * null.
   */
  handle: RefObject<VisualExportHandle | null>
}

export const StudioExportMenu = ({ draft, handle }: StudioExportMenuProps) => {
  const { visualType, connectionId } = draft
  // Selecting a boolean rather than the dataset means that the menu renders again only when rows
  // appear or vanish, not on each new load.
  const hasRows = useInsightsStore((state) => Boolean(state.dataset?.rows.length))
  const openExportModal = useWorkbenchStore((state) => state.openExportModal)
  // Hooks can't run inside the handlers, so theme and background are read at render and used by
  // the exports and the briefcase alike.
  const scene = { theme: useChartTheme(), background: useBackground('insight', draft.background) }
  const [exporting, setExporting] = useState(false)
  const [briefcaseModalOpen, setBriefcaseModalOpen] = useState(false)

  // The busy flag is set before any waiting starts, so the button shows the export while data is
  // still loading.
  const handleExportVisual = async (format: InsightExportFormat) => {
    setExporting(true)
    const build = async () => {
      const [{ drawVisual }, session] = await Promise.all([import('./drawVisual'), awaitInsight()])
      // This draft hides the prop on purpose of freshness: the prop belongs to the render of the
      // click, and the draft may have changed during the wait.
      const { draft } = session
      // The handle is read after the wait, so it belongs to the visual that is mounted by then.
      const shown = { draft, visual: showInsight(draft, session), handle: handle.current }
      return { request: await buildVisualExportPayload(format, shown, scene, drawVisual) }
    }
    await runImageExport(build, { done: DONE[format], failed: 'Export failed' })
    setExporting(false)
  }
  // This path doesn't go through runImageExport, so it has to catch and report its own failures,
  // including a rejected wait.
  const handleExportDataModal = async () => {
    setExporting(true)
    try {
      const { draft, dataset } = await awaitInsight()
      const table = buildDataExport({ draft, dataset, handle: handle.current })
      // Without a table no dialog opens and no message appears. The connection is the one of the
      // draft at the time of the click.
      if (table) openExportModal({ ...table, connectionId })
    } catch (error) {
      reportFailure(error, 'Export failed')
    }
    // Reached after success and after a caught error, so the button becomes usable again either
    // way.
    setExporting(false)
  }
  // Unlike the dashboard's menu, each format must come with a description here.
  const entry = (format: InsightExportFormat, description: string) => ({
    ...FORMAT_ENTRIES[format],
    description,
    onSelect: () => handleExportVisual(format),
  })

  // An insight with metrics of its own can be exported without any rows; for others the button
  // stays disabled until the dataset has some. The svg entry is offered for diagrams only, and
  // otherwise leaves a falsy item in the list.
  return (
    <>
      <Menu
        align="end"
        trigger={
          <Button
            menu
            icon={Download}
            iconWhen="small"
            title="Export insight as PowerPoint, PDF, PNG, JPEG, clipboard image, or Excel/CSV data"
            busy={exporting}
            disabled={!hasOwnMetrics(draft) && !hasRows}
          >
            {exporting ? 'Exporting…' : 'Export'}
          </Button>
        }
        entries={[
          { kind: 'heading', label: 'Presentation & Document' },
          entry('pptx', '16:9 deck with editable summary table'),
          entry(
            'pdf',
            visualType === 'scorecard'
              ? '2-page Boardroom report with KPI table'
              : 'Landscape print-ready summary',
          ),
          {
            ...BRIEFCASE_ENTRY,
            description: 'Offline interactive browser report',
            onSelect: () => setBriefcaseModalOpen(true),
          },
          { kind: 'separator' },
          { kind: 'heading', label: 'Image' },
          entry('png', 'HiDPI 2× lossless image'),
          entry('jpg', 'Compact image for email & web'),
          isDiagram(visualType) && entry('svg', 'Crisp scalable diagram for Figma & docs'),
          entry('clipboard', 'Paste directly into Slides, Docs, or Slack'),
          { kind: 'separator' },
          { kind: 'heading', label: 'Underlying Data' },
          {
            label: DATA_LABELS[visualType] ?? 'Export Data (XLSX / CSV / JSON)…',
            description: 'Excel workbook, CSV, JSON, or SQL inserts',
            icon: FileSpreadsheet,
            onSelect: handleExportDataModal,
          },
        ]}
      />
      <AwaitParts>
        {briefcaseModalOpen && (
          <StudioBriefcase draft={draft} scene={scene} onClose={() => setBriefcaseModalOpen(false)} />
        )}
      </AwaitParts>
    </>
  )
}
