import { expect, test } from 'vitest'
import { catalogOf } from '@/frontend/state/testing/testWorkbench'
import type { WorkbenchView } from '@/shared/roles/workspaceParts'
import { shownView, showWorkspaceTabs } from './shownView'
import { createInitialWorkspaceTabs, type WorkspaceTab } from './tabs/workspaceTab'

const worksheet: WorkspaceTab = {
  id: 'w',
  kind: 'worksheet',
  title: 'Plan',
  worksheetId: '1',
  isDraft: false,
}

test.each<[WorkbenchView, string, WorkbenchView, boolean]>([
  ['home', 'connected, worksheet in front', 'home', false],
  ['explorer', 'connected', 'explorer', true],
  ['explorer', 'connected, worksheet in front', 'worksheet', true],
  ['worksheet', 'connected', 'home', true],
  ['worksheet', 'worksheet in front', 'worksheet', true],
  ['sql', 'worksheet in front', 'sql', true],
  ['sql', '', 'sql', false],
  ['federation', '', 'federation', true],
])('"%s" while %s shows %s, with tabs: %s', (activeView, situation, shown, tabs) => {
  const hasWorksheet = situation.includes('worksheet')
  const frame = {
    activeView,
    activeConnectionId: null,
    catalog: situation.includes('connected') ? catalogOf('a') : null,
    workspaceTabs: [...createInitialWorkspaceTabs(), ...(hasWorksheet ? [worksheet] : [])],
    activeTabId: hasWorksheet ? 'w' : 'tab-overview',
  }
  expect([shownView(frame), showWorkspaceTabs(frame)]).toEqual([shown, tabs])
})
