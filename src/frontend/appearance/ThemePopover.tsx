/*
 * Shows the popover for choosing palette, light or dark mode, and background. The outer component
 * finds an anchor and reads from the workbench store where to start; the inner one holds the
 * chosen section and the background's scope. Mode changes go straight to the theme store, and
 * background changes go through the target that belongs to the scope.
 */
import { Image, Monitor, Moon, Palette, Sun } from 'lucide-react'
import { useState } from 'react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { PopoverPanel } from '@/frontend/ui/overlay/Popover'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { Tabs } from '@/frontend/ui/Tabs'
import { BackgroundPickerPanel } from './picker/BackgroundPickerPanel'
import { type CanvasScope, useBackgroundTarget, useCanvasScope } from './picker/backgroundTarget'
import { PalettePanel } from './picker/PalettePanel'
import { useThemeStore } from './themeStore'
import { THEME_POPOVER_ID } from './themeTrigger'

/**
 * `as const` keeps the values as literal types, so the control offers exactly these three modes
 * rather than any string.
 */
const APPEARANCE_OPTIONS = [
  { value: 'light', label: 'Light', icon: Sun },
  { value: 'dark', label: 'Dark', icon: Moon },
  { value: 'system', label: 'System', icon: Monitor },
] as const

/** Where the look of the whole program is chosen. Open while it is mounted; every choice shows at once. */
export const ThemePopover = () => {
  // Held as state, not as a ref, because the panel needs the element itself: the first render only
  // places the span, and setting the state brings a second render with the panel.
  const [corner, setCorner] = useState<Element | null>(null)
  // This, the background tab and the canvas scope make up the key of `Sections`. When one of them
  // changes, `Sections` mounts afresh and starts from the new values; without the key, its
  // `useState` calls would keep the old ones.
  const initialTab = useWorkbenchStore((state) => state.themePopoverInitialTab)
  const backgroundTab = useWorkbenchStore((state) => state.themePopoverBackgroundTab)
  const canvasScope = useCanvasScope()
  return (
    <>
      <span ref={setCorner} className="fixed top-10.5 right-4" />
      {corner && (
        <PopoverPanel
          id={THEME_POPOVER_ID}
          label="Color Palette, Appearance & Backgrounds"
          anchor={corner}
          align="end"
          className="w-144 flex-col open:flex"
          onClose={() => useWorkbenchStore.getState().setThemePopoverOpen(false)}
        >
          <Sections key={`${initialTab} ${backgroundTab} ${canvasScope}`} canvasScope={canvasScope} />
        </PopoverPanel>
      )}
    </>
  )
}

const Sections = ({ canvasScope }: { canvasScope: CanvasScope | null }) => {
  // Read without subscribing, as a change to either value remounts this component through its key.
  const { themePopoverInitialTab, themePopoverBackgroundTab } = useWorkbenchStore.getState()
  const [tab, setTab] = useState(themePopoverInitialTab)
  // A requested background tab begins at the connection screen even when a canvas is open: with
  // `'holiday'` and `'dashboard'` the scope is `'home'`. With no such request it would be
  // `'dashboard'`, and without a canvas it is `'home'` again.
  const [scope, setScope] = useState<CanvasScope | 'home'>(
    themePopoverBackgroundTab ? 'home' : (canvasScope ?? 'home'),
  )
  // Follows the scope, so switching it changes both what the picker edits and whether the
  // Background tab is marked.
  const target = useBackgroundTarget(scope)
  const themeMode = useThemeStore((state) => state.themeMode)
  return (
    <div className="flex min-h-0 flex-col bg-surface">
      <div
        data-autofocus
        tabIndex={-1}
        className="flex flex-wrap items-center justify-between gap-2 border-line border-b px-4 py-3 outline-none"
      >
        <Tabs
          aria-label="Appearance sections"
          variant="segmented"
          tabs={[
            { value: 'palette', label: 'Color Palette', icon: Palette },
            { value: 'background', label: 'Background', icon: Image, marked: target.value.kind !== 'none' },
          ]}
          value={tab}
          onChange={setTab}
        />
        <SegmentedControl
          aria-label="Appearance"
          options={APPEARANCE_OPTIONS}
          value={themeMode}
          onChange={useThemeStore.getState().setThemeMode}
        />
      </div>
      {tab === 'palette' ? (
        <PalettePanel />
      ) : (
        <BackgroundPickerPanel
          {...target}
          initialTab={themePopoverBackgroundTab}
          scopeHeaderExtra={
            canvasScope && (
              <SegmentedControl
                aria-label="Background target scope"
                size="small"
                options={[
                  {
                    value: canvasScope,
                    label: canvasScope === 'dashboard' ? 'This Dashboard' : 'This Insight',
                  },
                  { value: 'home', label: 'Connection Screen' },
                ]}
                value={scope}
                onChange={setScope}
              />
            )
          }
        />
      )}
    </div>
  )
}
