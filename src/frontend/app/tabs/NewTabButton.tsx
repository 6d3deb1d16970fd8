/*
 * Draws a plus button with a menu beside it for opening new tabs. The role store supplies both the
 * role and its capabilities: together they pick the plus button's action, while the capabilities
 * alone decide which menu entries appear. Both parts take the SQL, wizard and worksheet actions
 * from `newTabActions`, so they do the same thing from either place.
 */
import { ChevronDown, CodeXml, FileSpreadsheet, GitBranch, Plus } from 'lucide-react'
import { getInsightTabIcon } from '@/frontend/insights/insightVisuals'
import { NEW_VISUALS } from '@/frontend/insights/newVisuals'
import { useRoleStore } from '@/frontend/roles/roleStore'
import {
  hasAnyNewTabAction,
  newTabActions,
  openNewInsight,
  startDashboard,
} from '@/frontend/state/workbench/tabs/newTab'
import { IconButton } from '@/frontend/ui/IconButton'
import { Menu } from '@/frontend/ui/overlay/Menu'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import { shortcutText } from '@/frontend/ui/shortcut'
import { tinted } from '@/frontend/ui/tinted'
import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'
import { getDefaultNewTabAction } from '@/shared/roles/roleFallbacks'

const icons = {
  sql: tinted(CodeXml, 'text-accent'),
  wizard: tinted(GitBranch, 'text-warm'),
  worksheet: tinted(FileSpreadsheet, 'text-mint-fg'),
}

/**
 * A capability that is off leaves `false` in its slot, while the separators stay whatever the
 * role. With only `showWorksheets` on, the list holds `false` values, two separators and the
 * worksheet entry.
 */
const entriesFor = (capabilities: RoleCapabilities): MenuEntries => [
  capabilities.showSqlEditor && {
    icon: icons.sql,
    label: 'New SQL Query',
    onSelect: newTabActions.sql.run,
  },
  capabilities.showBrackwell && {
    icon: icons.wizard,
    label: 'Visual Brackwell',
    onSelect: newTabActions.wizard.run,
  },
  { kind: 'separator' },
  ...NEW_VISUALS.map(
    ({ label, icon, visualType }) =>
      capabilities.showInsights && {
        icon,
        label: `New ${label}`,
        onSelect: () => openNewInsight(visualType),
      },
  ),
  capabilities.showInsights && {
    icon: getInsightTabIcon('dashboard'),
    label: 'New Dashboard',
    // `void` drops the result, so the handler itself returns nothing.
    onSelect: () => void startDashboard(),
  },
  { kind: 'separator' },
  capabilities.showWorksheets && {
    icon: icons.worksheet,
    label: 'New Worksheet',
    onSelect: newTabActions.worksheet.run,
  },
]

/** The plus opens what the role opens most; the menu beside it has the rest. */
export const NewTabButton = () => {
  const role = useRoleStore((state) => state.role)
  const capabilities = useRoleStore((state) => state.capabilities)
  // Stands after the hooks, which React needs called in the same order on every render, and before
  // the lookup of a default action.
  if (!hasAnyNewTabAction(capabilities)) return null
  const { label, run } = newTabActions[getDefaultNewTabAction(role, capabilities)]
  return (
    <div className="flex">
      <IconButton
        icon={Plus}
        label={`${label} (${shortcutText('CmdOrCtrl+T')})`}
        size="small"
        data-once
        onClick={run}
      />
      <Menu
        align="end"
        trigger={<IconButton icon={ChevronDown} label="New tab options" size="narrow" className="-ml-0.5" />}
        entries={entriesFor(capabilities)}
      />
    </div>
  )
}
