/*
 * Draws the bar across the top: home button and menus at the left, search in the middle, status
 * and switches at the right. The buttons read and change the shared stores directly, so the bar
 * passes down just the callback for the update check. The header is a size container, and its
 * parts shrink by its width rather than by the window's.
 */
import { MonitorPlay, Palette, Presentation, Search } from 'lucide-react'
import { BrandMark } from '@/frontend/appearance/BrandMark'
import { themeTrigger } from '@/frontend/appearance/themeTrigger'
import { RoleSwitcherButton } from '@/frontend/roles/RoleSwitcherButton'
import { selectActiveRoleMeta, useRoleStore } from '@/frontend/roles/roleStore'
import { AppMenuBar } from '@/frontend/shell/menu/AppMenuBar'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { IconButton } from '@/frontend/ui/IconButton'
import { Kbd } from '@/frontend/ui/Kbd'
import { Spinner } from '@/frontend/ui/Spinner'
import { shortcutText } from '@/frontend/ui/shortcut'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { toggleWallboard } from '@/frontend/wallboard/wallboardRun'
import { APP_BRANDING } from '@/shared/app/branding'
import { SettingsMenu } from './SettingsMenu'

/**
 * In a narrow bar the name becomes sr-only instead of being removed, so the button keeps its
 * accessible name.
 */
const HomeButton = () => {
  const setActiveView = useWorkbenchStore((state) => state.setActiveView)
  return (
    <button
      type="button"
      onClick={() => setActiveView('home')}
      className="flex h-8 shrink-0 items-center gap-2 rounded-md px-2 transition-colors hover:bg-hover"
    >
      <BrandMark />
      <span className="flex items-center gap-2 @max-3xl:sr-only">
        <span className="font-[650] text-lg tracking-[-0.01em]">{APP_BRANDING.productName}</span>
        <span role="img" aria-label="Beta release">
          <Tag tone="sky">Beta</Tag>
        </span>
      </span>
    </button>
  )
}

/** Only where nothing else shows which connection is being opened. */
const ConnectingPill = () => {
  // The selector returns a name or undefined, not an object, so the pill renders again when that
  // value changes and not on every change in the store. On the home view the name is shown even if
  // there is an active connection; in 'sql' with a known active connection it is left out.
  const name = useWorkbenchStore(({ connections, connectingId, activeConnectionId, activeView }) => {
    const isShownElsewhere =
      activeView !== 'home' && connections.some((profile) => profile.id === activeConnectionId)
    // Without a connection being opened, or with an id that no profile has, find gives undefined
    // and the pill stays empty.
    return isShownElsewhere ? undefined : connections.find(({ id }) => id === connectingId)?.name
  })
  // The status element stays mounted while empty, because screen readers announce text that is put
  // into an existing live region more reliably than a region that appears with its text.
  return (
    // It has only the room that is left, so that the search stays where it is.
    <span role="status" className="@container flex-1">
      {name && (
        <span className="@max-[120px]:sr-only flex h-6 w-fit max-w-full items-center gap-1.5 rounded-full bg-sky px-2.5 font-medium text-sky-fg text-sm transition-opacity starting:opacity-0">
          <Spinner className="size-3" />
          <Truncate>Connecting to {name}…</Truncate>
        </span>
      )}
    </span>
  )
}

const SearchButton = () => {
  // The placeholder belongs to the active role, so it changes when the role is switched.
  const { searchPlaceholder } = useRoleStore(selectActiveRoleMeta)
  return (
    <button
      type="button"
      aria-haspopup="dialog"
      onClick={() => useWorkbenchStore.getState().setCommandPaletteOpen(true)}
      className="flex h-7.5 items-center gap-2 overflow-hidden rounded-lg border border-hairline bg-surface/70 pr-1.5 pl-2.5 text-left text-muted transition-colors hover:bg-surface hover:text-secondary"
    >
      <Search />
      <Truncate className="flex-1">{searchPlaceholder}</Truncate>
      <Kbd keys="CmdOrCtrl+K" />
    </button>
  )
}

const PresentModeButton = () => {
  const presentMode = useWorkbenchStore((state) => state.presentMode)
  const toggle = useWorkbenchStore((state) => state.togglePresentMode)
  // The label names what a click will do, while pressed gives the present state.
  return (
    <IconButton
      icon={Presentation}
      label={`${presentMode ? 'Exit Present Mode' : 'Present Mode'} (${shortcutText('CmdOrCtrl+Shift+P')})`}
      pressed={presentMode}
      onClick={toggle}
    />
  )
}

const WallboardButton = () => {
  // Without this capability the component returns false, which React renders as nothing.
  const showsInsights = useRoleStore((state) => state.capabilities.showInsights)
  return (
    showsInsights && (
      <IconButton
        icon={MonitorPlay}
        label={`Wallboard Kiosk (${shortcutText('CmdOrCtrl+Shift+K')})`}
        onClick={toggleWallboard}
      />
    )
  )
}

const ThemeButton = () => {
  const isOpen = useWorkbenchStore((state) => state.themePopoverOpen)
  const toggle = useWorkbenchStore((state) => state.toggleThemePopover)
  // The trigger props are spread last, so they win over any of the same name above.
  return (
    <IconButton
      icon={Palette}
      label="Color Palette, Theme & Backgrounds"
      pressed={isOpen}
      onClick={toggle}
      {...themeTrigger}
    />
  )
}

/**
 * The two outer columns share the free space equally, which keeps the search in the middle; it can
 * shrink from 470px to 36px. The connecting pill takes what the right column has left over.
 */
export const TitleBar = ({ onCheckForUpdates }: { onCheckForUpdates: () => void }) => (
  <header
    data-title-bar
    className="@container grid grid-cols-[1fr_minmax(36px,470px)_1fr] items-center gap-3 px-3"
  >
    <div className="flex items-center gap-3">
      <HomeButton />
      <AppMenuBar />
    </div>
    <SearchButton />
    <div className="flex items-center justify-end gap-1">
      <ConnectingPill />
      <RoleSwitcherButton />
      <span className="mr-1 ml-2 h-4 w-px bg-hairline" />
      <PresentModeButton />
      <WallboardButton />
      <ThemeButton />
      <SettingsMenu onCheckForUpdates={onCheckForUpdates} />
    </div>
  </header>
)
