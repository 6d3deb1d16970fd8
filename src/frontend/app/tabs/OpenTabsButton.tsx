/*
 * Offers a searchable list of the open tabs behind a button that shows their number. The button
 * appears from six tabs on and hands its popover's `close` to the list. The list filters the given
 * tabs by title and calls the workbench store to activate or close one. Choosing a tab closes the
 * popover first and activates the tab second, while closing a tab from its row leaves the popover
 * alone.
 */
import { X } from 'lucide-react'
import { useState } from 'react'
import { flushSync } from 'react-dom'
import type { WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { ListRow } from '@/frontend/ui/ListRow'
import { Popover } from '@/frontend/ui/overlay/Popover'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { roving } from '@/frontend/ui/roving'
import { SearchField } from '@/frontend/ui/SearchField'
import { getTabIconAndColor } from './tabIcon'

const OpenTabs = ({ tabs, close }: { tabs: WorkspaceTab[]; close: () => void }) => {
  const [search, setSearch] = useState('')
  const activeTabId = useWorkbenchStore((state) => state.activeTabId)
  const activate = useWorkbenchStore((state) => state.activateWorkspaceTab)
  const closeTab = useWorkbenchStore((state) => state.closeWorkspaceTab)
  // A blank search becomes an empty string, which every title includes, so the whole list shows.
  // `' Ord '` becomes `'ord'` and finds `Orders`.
  const wanted = search.trim().toLowerCase()
  // Filtering keeps the order of the tabs, so the first match is also the top row, the one Enter
  // opens.
  const found = tabs.filter(({ title }) => title.toLowerCase().includes(wanted))
  const open = ({ id }: WorkspaceTab) => {
    // The view that comes may take the focus, so the list gives it back first.
    flushSync(close)
    // Must follow the flushed close: activated earlier, the new view could take the focus and lose
    // it again as the popover gives it back.
    activate(id)
  }
  return (
    <>
      <div className="border-line border-b p-1.5">
        <SearchField
          label="Jump to open tab…"
          value={search}
          onChange={setSearch}
          onKeyDown={(event) => {
            const [first] = found
            // Built on each key press, so Enter acts on the matches of the current render. With no
            // match, both keys do nothing but are still kept from their default effect.
            const keys: Record<string, () => void> = {
              Enter: () => first && open(first),
              ArrowDown: () => document.querySelector<HTMLElement>('#open-tabs [data-roving]')?.focus(),
            }
            const act = keys[event.key]
            // Other keys, such as letters, pass through untouched so that typing works.
            if (!act) return
            // The key must not go on into what takes the focus.
            event.preventDefault()
            act()
          }}
        />
      </div>
      <div id="open-tabs" className="max-h-80 overflow-y-auto p-1" {...roving('vertical')}>
        {found.map((tab) => (
          <ListRow
            key={tab.id}
            icon={getTabIconAndColor(tab)}
            selected={tab.id === activeTabId}
            onClick={() => open(tab)}
            actions={
              tab.kind !== 'overview' && (
                <IconButton
                  icon={X}
                  label={`Close ${tab.title}`}
                  data-series="close-tab"
                  size="small"
                  onClick={() => closeTab(tab.id)}
                />
              )
            }
          >
            {tab.title}
          </ListRow>
        ))}
        {found.length === 0 && <p className="px-2.5 py-1.5 text-muted">No open tab has this name</p>}
      </div>
    </>
  )
}

/** All open tabs as a list to search, once there are more than one takes in at a glance. */
export const OpenTabsButton = ({ tabs }: { tabs: WorkspaceTab[] }) =>
  tabs.length > 5 && (
    <Popover
      label="Open tabs"
      align="end"
      className="w-72"
      trigger={
        <Tooltip text={`All open tabs (${tabs.length})`}>
          <Button variant="quiet" size="small" menu aria-label={`List all open tabs: ${tabs.length}`}>
            {tabs.length}
          </Button>
        </Tooltip>
      }
    >
      {(close) => <OpenTabs tabs={tabs} close={close} />}
    </Popover>
  )
