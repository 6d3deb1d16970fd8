import { ChartColumn, PanelRight, Plus, RefreshCw, Save } from 'lucide-react'
import { useState } from 'react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { getInsightVisualIcon } from '@/frontend/insights/insightVisuals'
import { useShortcut } from '@/frontend/shell/menu/useShortcut'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Toolbar, ToolbarSpacer } from '@/frontend/ui/Toolbar'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { NameField } from './NameField'
import { canRefresh, refreshInsight } from './refreshInsight'
import { saveInsight } from './saveInsight'
import { SourceLine } from './source/SourceLine'

interface StudioHeaderProps {
  draft: InsightRecord
  /** False while there is nothing to choose a visual for. */
  showMe: false | { isOpen: boolean; toggle: () => void }
}

/** In a narrow studio the icon stands for the word. */
const NARROW = '@max-3xl:w-8 @max-3xl:px-0 [&>span]:@max-3xl:sr-only'

const startInsight = () => {
  const { activeConnectionId } = useWorkbenchStore.getState()
  if (activeConnectionId) useInsightsStore.getState().createNewBlankInsight(activeConnectionId)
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
        className={NARROW}
        onClick={refreshInsight}
      >
        Refresh
      </Button>
    </Tooltip>
  )
}

export const StudioHeader = ({ draft, showMe }: StudioHeaderProps) => {
  const Icon = getInsightVisualIcon(draft.visualType) ?? ChartColumn
  return (
    <Toolbar aria-label="Insight" bare className="pl-3.5">
      <Icon className="size-4 shrink-0 text-accent" />
      <NameField name={draft.name} />
      <SourceLine source={draft.source} />
      <ToolbarSpacer />
      {showMe && (
        <IconButton
          icon={PanelRight}
          label={showMe.isOpen ? 'Hide Show Me & Style pane' : 'Show Show Me & Style pane'}
          pressed={showMe.isOpen}
          onClick={showMe.toggle}
        />
      )}
      <Button icon={Plus} className={NARROW} onClick={startInsight}>
        New
      </Button>
      <RefreshButton />
      <SaveButton />
    </Toolbar>
  )
}
