/*
 * Draws the toolbar above the insight: icon, name and source on the left, pane switches and
 * actions on the right. The draft and the panes come in as props, while loading state, dataset and
 * basemap setting are read from the store. Typing a name writes to the store, and the new name
 * comes back through the draft. Saving and refreshing are left to their own buttons, which also
 * register the shortcuts.
 */
import { ChartColumn, PanelLeft, PanelRight, RefreshCw, ShieldCheck } from 'lucide-react'
import type { ReactNode, RefObject } from 'react'
import type { VisualExportHandle } from '@/frontend/insights/charts/visualExportHandle'
import { StudioExportMenu } from '@/frontend/insights/exports/StudioExportMenu'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { getInsightVisualIcon } from '@/frontend/insights/insightVisuals'
import { useShortcut } from '@/frontend/shell/menu/useShortcut'
import type { InsightsPanes } from '@/frontend/state/workbench/panes/panes'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Pill } from '@/frontend/ui/Pill'
import { Toolbar, ToolbarGroup } from '@/frontend/ui/Toolbar'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { NameField } from './NameField'
import { NewMenu } from './NewMenu'
import { canRefresh, isRefreshing, refreshInsight } from './refreshInsight'
import { SaveButton } from './SaveButton'
import { RowLimitMenu } from './source/RowLimitMenu'

interface StudioHeaderProps {
  draft: InsightRecord
  panes: InsightsPanes
  onTogglePane: (pane: keyof InsightsPanes) => void
  /**
   * Filled by the canvas, not by the header. It may be null, so it should be read when an export
   * starts and not while rendering.
   */
  exportHandle: RefObject<VisualExportHandle | null>
  /** The source menu. */
  children: ReactNode
}

const RefreshButton = () => {
  const isLoading = useInsightsStore(isRefreshing)
  // Being unready disables the button only while nothing loads. During a load it is shown as busy
  // instead, even if canRefresh gives false then.
  const isReady = useInsightsStore(canRefresh)
  // F5 calls the action directly and so doesn't depend on the button's disabled state. Any
  // condition for refreshing has to be checked in refreshInsight as well.
  useShortcut('F5', refreshInsight)
  return (
    <Tooltip text="Refresh live data" shortcut="F5" side="bottom">
      <Button
        icon={RefreshCw}
        busy={isLoading}
        disabled={!isReady && !isLoading}
        iconWhen="small"
        onClick={refreshInsight}
      >
        Refresh
      </Button>
    </Tooltip>
  )
}

/**
 * Gives false, which renders nothing, once the street basemap is enabled. The header mounts it for
 * visual types that start with geo_ only, and narrow containers hide it by style.
 */
const OfflineBadge = () =>
  !useInsightsStore((state) => state.streetBasemapEnabled) && (
    <span className="flex shrink-0 @max-[1300px]:hidden">
      <Pill tone="mint" icon={ShieldCheck}>
        Offline Geo · Zero data sent
      </Pill>
    </span>
  )

export const StudioHeader = ({ draft, panes, onTogglePane, exportHandle, children }: StudioHeaderProps) => {
  // Null until rows have been loaded. The row limit and the note on given data depend on it, so
  // both are absent until then.
  const dataset = useInsightsStore((state) => state.dataset)
  // A visual type without an icon of its own gets the plain chart icon.
  const Icon = getInsightVisualIcon(draft.visualType) ?? ChartColumn
  return (
    <Toolbar aria-label="Insight" wraps bare className="shrink-0 pl-3.5">
      {/* The tools wrap to a second line only when name and source have shrunk to this width. */}
      <div className="flex min-w-0 flex-[1_1_17rem] items-center gap-1.5">
        <Icon className="size-4 shrink-0 text-accent" />
        <NameField name={draft.name} label="Insight name" placeholder="Untitled Insight" />
        {children}
        {dataset && <RowLimitMenu source={draft.source} dataset={dataset} />}
        {dataset?.given && <Pill>{dataset.given}</Pill>}
        {draft.visualType.startsWith('geo_') && <OfflineBadge />}
      </div>
      <div className="flex flex-wrap items-center gap-1.5">
        <ToolbarGroup>
          <IconButton
            icon={PanelLeft}
            label={`${panes.fields ? 'Hide' : 'Show'} Data Fields pane`}
            pressed={panes.fields}
            onClick={() => onTogglePane('fields')}
          />
          <IconButton
            icon={PanelRight}
            label={`${panes.showMe ? 'Hide' : 'Show'} Show Me & Style pane`}
            pressed={panes.showMe}
            onClick={() => onTogglePane('showMe')}
          />
        </ToolbarGroup>
        <NewMenu />
        <RefreshButton />
        <StudioExportMenu draft={draft} handle={exportHandle} />
        <SaveButton />
      </div>
    </Toolbar>
  )
}
