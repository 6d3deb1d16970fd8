import { ChartColumn, PanelLeft, PanelRight, RefreshCw, Save } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { getInsightVisualIcon } from '@/frontend/insights/insightVisuals'
import { useShortcut } from '@/frontend/shell/menu/useShortcut'
import type { InsightsPanes } from '@/frontend/state/workbench/panes/panes'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Toolbar, ToolbarGroup, ToolbarSpacer } from '@/frontend/ui/Toolbar'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { NameField } from './NameField'
import { NewMenu } from './NewMenu'
import { canRefresh, refreshInsight } from './refreshInsight'
import { saveInsight } from './saveInsight'
import { RowLimitMenu } from './source/RowLimitMenu'

interface StudioHeaderProps {
  draft: InsightRecord
  panes: InsightsPanes
  onTogglePane: (pane: keyof InsightsPanes) => void
  /** The source menu. */
  children: ReactNode
}

const SaveButton = () => {
  const dirty = useInsightsStore((state) => state.dirty)
  const [isSaving, setIsSaving] = useState(false)
  const save = async () => {
    if (isSaving) return
    setIsSaving(true)
    await saveInsight()
    setIsSaving(false)
  }
  useShortcut('CmdOrCtrl+S', save)
  return (
    <Tooltip text="Save insight" shortcut="CmdOrCtrl+S" side="bottom">
      <Button variant="primary" icon={Save} busy={isSaving} onClick={save}>
        {isSaving ? 'Saving…' : dirty ? 'Save*' : 'Save'}
      </Button>
    </Tooltip>
  )
}

const RefreshButton = () => {
  const isLoading = useInsightsStore((state) => state.datasetLoading)
  const isReady = useInsightsStore(canRefresh)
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

export const StudioHeader = ({ draft, panes, onTogglePane, children }: StudioHeaderProps) => {
  const dataset = useInsightsStore((state) => state.dataset)
  const Icon = getInsightVisualIcon(draft.visualType) ?? ChartColumn
  return (
    <Toolbar aria-label="Insight" bare className="shrink-0 pl-3.5">
      <Icon className="size-4 shrink-0 text-accent" />
      <NameField name={draft.name} />
      {children}
      {dataset && <RowLimitMenu source={draft.source} dataset={dataset} />}
      <ToolbarSpacer />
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
      <SaveButton />
    </Toolbar>
  )
}
