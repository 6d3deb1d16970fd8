/*
 * Shows the workspace tabs as a strip and handles their keyboard shortcuts. Tabs come from the
 * workbench store, are filtered by the role's capabilities, and are split into the overview tab,
 * which stands first without a close button, and the content tabs, which can be dragged, closed
 * and given a menu. Clicks and keys call store actions, and the changed store state redraws the
 * strip. The key listener lives on the window for as long as the bar is mounted.
 */
import { useEffect, useMemo } from 'react'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { isEditableTarget } from '@/frontend/shell/isEditableTarget'
import { runDefaultNewTabAction } from '@/frontend/state/workbench/tabs/newTab'
import { isTabShown } from '@/frontend/state/workbench/tabs/revealTabs'
import { OVERVIEW_TAB_ID, type WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useContextMenu } from '@/frontend/ui/overlay/ContextMenu'
import { isModalOpen } from '@/frontend/ui/overlay/layers'
import { Tab } from '@/frontend/ui/Tab'
import { TabStrip } from '@/frontend/ui/TabStrip'
import { NewTabButton } from './NewTabButton'
import { OpenTabsButton } from './OpenTabsButton'
import { getTabIconAndColor } from './tabIcon'
import { tabMenu } from './tabMenu'
import { useTabDrag } from './useTabDrag'

/** Not so in the SQL editor, where a new tab is asked for most. */
const keepsNewTabKey = (target: EventTarget | null): boolean =>
  isEditableTarget(target) &&
  !(target instanceof HTMLElement && (target.isContentEditable || 'sql' in target.dataset))

/** What the key does to the tabs, if it does anything. */
const actionOf = ({ key, ctrlKey, metaKey, altKey, shiftKey, target, repeat }: KeyboardEvent) => {
  // Alt is ruled out because Windows keyboards report AltGr as Ctrl plus Alt, and characters typed
  // that way must get through.
  if (altKey || !(ctrlKey || metaKey)) return
  // Read at the moment of the key press, so a listener added once still sees the current tab.
  const { catalog, activeTabId, closeWorkspaceTab, cycleWorkspaceTab } = useWorkbenchStore.getState()
  // Comes before the check for Shift and repeat: Shift turns the direction round, and holding the
  // keys goes on cycling. Cmd+Tab is left alone.
  if (key === 'Tab' && !metaKey) return () => cycleWorkspaceTab(shiftKey ? -1 : 1)
  // A held Ctrl+W closes one tab rather than a row of them, and Ctrl+Shift+T isn't taken for
  // Ctrl+T.
  if (shiftKey || repeat) return
  // With Caps Lock on, the key arrives as a capital.
  const letter = key.toLowerCase()
  // An ordinary text field keeps the key for itself; a content-editable element or one with a
  // `data-sql` attribute doesn't.
  if (letter === 't' && !keepsNewTabKey(target)) return runDefaultNewTabAction
  // Without a catalog, or on the overview, nothing is returned, so the key keeps its usual effect.
  if (letter === 'w' && catalog && activeTabId !== OVERVIEW_TAB_ID)
    return () => closeWorkspaceTab(activeTabId)
}

const onKeyDown = (event: KeyboardEvent) => {
  const act = isModalOpen() ? undefined : actionOf(event)
  if (!act) return
  event.preventDefault()
  act()
}

const listenToTabKeys = () => {
  // Capturing at the window lets this run before handlers deeper in the page. Removal needs the
  // same function and the same capture flag, or the listener would stay.
  window.addEventListener('keydown', onKeyDown, { capture: true })
  return () => window.removeEventListener('keydown', onKeyDown, { capture: true })
}

const tooltipOf = ({ title, isPreview }: WorkspaceTab) =>
  isPreview ? `${title} (Preview tab — double-click to keep open)` : `${title} · Right-click for tab actions`

export const WorkspaceTabBar = () => {
  const tabs = useWorkbenchStore((state) => state.workspaceTabs)
  const activeTabId = useWorkbenchStore((state) => state.activeTabId)
  const activate = useWorkbenchStore((state) => state.activateWorkspaceTab)
  const promote = useWorkbenchStore((state) => state.promoteWorkspaceTab)
  const close = useWorkbenchStore((state) => state.closeWorkspaceTab)
  const togglePin = useWorkbenchStore((state) => state.togglePinWorkspaceTab)
  const capabilities = useRoleStore((state) => state.capabilities)
  const visibleTabs = useMemo(() => tabs.filter((tab) => isTabShown(tab, capabilities)), [tabs, capabilities])
  const overviewTab = visibleTabs.find(({ kind }) => kind === 'overview')
  // If there is no overview tab, the comparison is with `undefined` and every visible tab stays.
  const contentTabs = visibleTabs.filter((tab) => tab !== overviewTab)
  const menu = useContextMenu()
  const drag = useTabDrag()
  // The empty list adds the listener once; the function that comes back removes it on unmount.
  useEffect(listenToTabKeys, [])

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the tabs in it have the same menu
    <div onContextMenu={(event) => menu.open(event, tabMenu(contentTabs))}>
      <TabStrip
        aria-label="Open tabs"
        first={
          overviewTab && (
            <Tab
              icon={getTabIconAndColor(overviewTab)}
              title={overviewTab.title}
              label="Database Overview"
              tooltip="Database Overview"
              selected={overviewTab.id === activeTabId}
              onClick={() => activate(overviewTab.id)}
            />
          )
        }
        actions={<NewTabButton />}
        end={<OpenTabsButton tabs={visibleTabs} />}
      >
        {contentTabs.map((tab) => (
          <Tab
            key={tab.id}
            icon={getTabIconAndColor(tab)}
            title={tab.title}
            tooltip={tooltipOf(tab)}
            selected={tab.id === activeTabId}
            preview={tab.isPreview}
            unsaved={tab.dirty}
            onClick={() => activate(tab.id)}
            onClose={() => close(tab.id)}
            onUnpin={tab.isPinned ? () => togglePin(tab.id) : undefined}
            onDoubleClick={() => tab.isPreview && promote(tab.id)}
            onContextMenu={(event) => menu.open(event, tabMenu(contentTabs, tab))}
            {...drag(tab)}
          />
        ))}
      </TabStrip>
      {menu.view}
    </div>
  )
}
