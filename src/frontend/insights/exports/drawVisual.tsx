import { createRef } from 'react'
import { createRoot } from 'react-dom/client'
import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { ChartThemeContext } from '@/frontend/insights/charts/theme/useChartTheme'
import type { VisualExportHandle } from '@/frontend/insights/charts/visualExportHandle'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { VisualView } from '@/frontend/insights/VisualView'
import { loadSavedMapViewport } from '@/frontend/insights/visuals/map/storedViewports'
import { getEffectiveMapConfig } from '@/frontend/insights/visuals/visualPatch'
import type { DrawVisual, Paper } from './exportLook'
import { isMap } from './imageExport'
import type { ShownVisual } from './shownVisual'

const POLL_MS = 40
/** Map outlines and street tiles may still be loading. */
const PATIENCE_MS = 15_000

const STILL = { animate: false, delayMs: 0, epoch: 0, revealReady: true }

const ignore = () => {}

/** Some parts, such as the rims of slices, are drawn in the colour of the ground, others against it. */
const fitToGround = (theme: ChartTheme, ground: string): ChartTheme =>
  ground === theme.workspaceSubtle
    ? { ...theme, workspaceBg: ground, workspaceSubtle: theme.workspaceBg }
    : theme

/** Opens the map where the user left it, and doesn't save the view of this copy as the user's. */
const withMapView = (visual: ShownVisual): ShownVisual => {
  const mapConfig = getEffectiveMapConfig(visual, false)
  const viewport = mapConfig.viewport ?? loadSavedMapViewport(visual.storageKey ?? '')
  return { ...visual, mapConfig: { ...mapConfig, viewport } }
}

/** Owners and notes would be too small to read on slides and pages. */
const withoutSmallPrint = (visual: ShownVisual, format: Paper['format']): ShownVisual =>
  visual.scorecardConfig && (format === 'pptx' || format === 'pdf')
    ? {
        ...visual,
        scorecardConfig: {
          ...visual.scorecardConfig,
          density: 'compact',
          showOwners: false,
          showNotes: false,
        },
      }
    : visual

/**
 * Draws the visual out of sight, at the size of its place on the page: the window may be small or dark, and
 * the tile scrolled away. Without a picture, the notes have the text that the window shows instead.
 */
export const drawVisual: DrawVisual = async (shown, paper) => {
  const { format, theme, ground, width, height, isTile, title } = paper
  const visual = withoutSmallPrint(shown, format)
  const host = document.createElement('div')
  host.inert = true
  host.className = 'invisible fixed top-0 left-0 -z-1 overflow-hidden'
  Object.assign(host.style, { width: `${width}px`, height: `${height}px` })
  document.body.append(host)
  const root = createRoot(host)
  const handle = createRef<VisualExportHandle>()
  const isDrawnMap = isMap(visual.visualType)
  const { frame, classifiedFields = [], scorecardSources = {}, rowsTruncated, crossFilters } = visual
  root.render(
    <ChartThemeContext value={fitToGround(theme, ground)}>
      <VisualView
        ref={handle}
        settings={isDrawnMap ? withMapView(visual) : visual}
        rows={visual.rows}
        filters={visual.filters}
        classifiedFields={classifiedFields}
        title={isTile ? '' : frame.title}
        storageKey=""
        legend={{ choice: visual.legendChoice, onChoose: ignore }}
        scorecard={{ sources: scorecardSources, rowsTruncated }}
        crossFiltering={
          crossFilters && {
            sourceTileId: frame.id,
            isSource: false,
            crossFilters,
            onCrossFilter: ignore,
          }
        }
        streetBasemap={{ isEnabled: useInsightsStore.getState().streetBasemapEnabled, onRequest: ignore }}
        compactTile={isTile}
        presentationMode
        transparentBackground
        motion={STILL}
        onChange={ignore}
      />
    </ChartThemeContext>,
  )
  try {
    const end = Date.now() + PATIENCE_MS
    while (Date.now() < end) {
      await new Promise((resolve) => setTimeout(resolve, POLL_MS))
      const notes = handle.current?.getNotes?.() ?? []
      // Notes need a page, and the page has the title.
      const dataUrl = await handle.current?.getDataURL?.(ground, notes.length > 0 ? undefined : title)
      if (dataUrl)
        return {
          dataUrl,
          table: handle.current?.getSummaryTable?.() ?? undefined,
          notes,
        }
      const words = host.textContent?.trim()
      if (words && !isDrawnMap) return { notes: [words] }
    }
    return { notes: ['Could not be drawn'] }
  } finally {
    root.unmount()
    host.remove()
  }
}
