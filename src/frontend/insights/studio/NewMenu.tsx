/*
 * Offers the menu that starts a new insight of a chosen visual type or a new dashboard. The button
 * follows the connection in scope and is disabled without one, while the entries look the scope up
 * again when they are chosen.
 */
import { LayoutDashboard, Plus } from 'lucide-react'
import { findInsightScope, useInsightScope } from '@/frontend/insights/insightScope'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { NEW_VISUALS } from '@/frontend/insights/newVisuals'
import { startDashboard } from '@/frontend/state/workbench/tabs/newTab'
import { Button } from '@/frontend/ui/Button'
import { Menu } from '@/frontend/ui/overlay/Menu'
import { tinted } from '@/frontend/ui/tinted'
import type { InsightVisualType } from '@/shared/insights/visualType'

export const DashboardIcon = tinted(LayoutDashboard, 'text-warm')

const startInsight = (visualType: InsightVisualType) => {
  // Read at the moment of the click, outside of rendering, so the insight goes to the connection
  // that is in scope then. Without one, nothing is created.
  const { connectionId } = findInsightScope()
  if (connectionId) useInsightsStore.getState().createNewBlankInsight(connectionId, visualType)
}

/**
 * The empty list means that the dashboard starts without anything handed over.
 */
export const startDashboardBeside = () => void startDashboard([], findInsightScope().connectionId)

export const NewMenu = () => {
  const { connectionId } = useInsightScope()
  return (
    <Menu
      align="end"
      trigger={
        <Button menu icon={Plus} iconWhen="tiny" disabled={!connectionId}>
          New
        </Button>
      }
      entries={[
        ...NEW_VISUALS.map(({ visualType, label, description, icon }) => ({
          label: `New ${label}`,
          description,
          icon,
          onSelect: () => startInsight(visualType),
        })),
        {
          label: 'New Dashboard',
          description: 'Combine insight tiles with cross-filtering',
          icon: DashboardIcon,
          onSelect: startDashboardBeside,
        },
      ]}
    />
  )
}
