/*
 * Shows the picker for one background: a title for its scope, tabs of pictures and uploads, and
 * style controls below. The panel hands its target on to Categories, which turns it into a single
 * choice object shared by the tabs and the controls. Only the open tab and the last upload error
 * are kept here. Keying Categories by scope makes both start afresh when another background is
 * picked for.
 */
import { type ReactNode, useState } from 'react'
import type { BackgroundPickerTab } from '@/frontend/state/workbench/workbenchState'
import { Tabs } from '@/frontend/ui/Tabs'
import type { BackgroundConfig } from '@/shared/appearance/background'
import { getBackgroundPresetById } from '@/shared/appearance/backgroundPresets'
import { useBackgroundChoice } from './backgroundChoice'
import type { BackgroundTarget } from './backgroundTarget'
import { CustomUploads } from './CustomUploads'
import { CuratedTiles, HolidayTiles } from './PresetTiles'
import { StyleControls } from './StyleControls'

const SCOPE_TITLES = {
  home: 'Connection Screen Background',
  dashboard: 'Dashboard Background',
  insight: 'Insight Canvas Background',
}

const TABS = [
  { value: 'curated', label: 'Curated' },
  { value: 'holiday', label: 'Seasonal & Holiday' },
  { value: 'custom', label: 'Custom Upload' },
] as const

/**
 * Opens the tab where the current background is found. A preset's category doubles as the tab's
 * value, so the two sets of names must match. An unknown preset, or a background that is neither
 * preset nor custom, gives 'curated'.
 */
const inferDefaultTab = (value: BackgroundConfig): BackgroundPickerTab => {
  if (value.kind === 'custom') return 'custom'
  return (value.kind === 'preset' && getBackgroundPresetById(value.presetId)?.category) || 'curated'
}

interface CategoriesProps extends BackgroundTarget {
  /**
   * Null leaves the choice of tab to the current background.
   */
  initialTab: BackgroundPickerTab | null
}

/** Chooses and styles one background. It keeps none: every choice goes to `onChange`, whole. */
export const BackgroundPickerPanel = ({
  scopeHeaderExtra,
  ...target
}: CategoriesProps & { scopeHeaderExtra: ReactNode }) => (
  <>
    <div className="px-4 pt-3 pb-1">
      <div className="flex min-h-6 items-center justify-between gap-2">
        <h2 className="font-semibold text-lg tracking-tight">{SCOPE_TITLES[target.scope]}</h2>
        {scopeHeaderExtra}
      </div>
      {target.helperNote && <p className="mt-1 text-muted text-sm">{target.helperNote}</p>}
    </div>
    <Categories key={target.scope} {...target} />
  </>
)

const Categories = ({ initialTab, ...target }: CategoriesProps) => {
  // Read on mount only, so picking a background from another category later doesn't move the user
  // to another tab.
  const [tab, setTab] = useState(initialTab ?? inferDefaultTab(target.value))
  // Held here because CustomUploads unmounts on a change of tab; the message is still there on
  // return.
  const [uploadError, setUploadError] = useState<string | null>(null)
  const choice = useBackgroundChoice(target)
  return (
    <>
      <Tabs
        aria-label="Background categories"
        tabs={TABS}
        value={tab}
        onChange={setTab}
        className="shrink-0 px-2"
      />
      {/* As high under every tab, so that the controls below stay where they are. */}
      <div key={tab} className="h-113 min-h-0 overflow-y-auto overscroll-contain px-4 py-3">
        {tab === 'curated' && <CuratedTiles choice={choice} />}
        {tab === 'holiday' && <HolidayTiles choice={choice} />}
        {tab === 'custom' && <CustomUploads choice={choice} error={uploadError} setError={setUploadError} />}
      </div>
      <StyleControls choice={choice} />
    </>
  )
}
