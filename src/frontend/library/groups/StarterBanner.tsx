/*
 * Offers ways to fill a category that has no groups of its own yet. For insights the main button
 * creates a fixed set of department groups through groupCommands; elsewhere it promotes the smart
 * groups, provided the caller passed a handler for that. A plain button for a single new group is
 * there in both cases. The parent decides when the banner shows and what dismissing it does, so
 * the state held here is just whether the department groups are being created.
 */
import { Sparkles } from 'lucide-react'
import { useState } from 'react'
import type { GroupScope } from '@/frontend/library/pipeline/useCategory'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { handleCreateStarterDepartmentGroups } from './groupCommands'

const DepartmentsButton = ({ scope }: { scope: GroupScope }) => {
  // Stays true while the request runs and disables the button, so that a second click can't ask
  // for the same groups again.
  const [creatingStarterGroups, setCreatingStarterGroups] = useState(false)
  const create = async () => {
    setCreatingStarterGroups(true)
    await handleCreateStarterDepartmentGroups(scope)
    setCreatingStarterGroups(false)
  }
  return (
    <Button size="small" variant="primary" disabled={creatingStarterGroups} onClick={() => void create()}>
      {creatingStarterGroups ? 'Creating…' : 'Create Department Groups'}
    </Button>
  )
}

interface StarterBannerProps {
  scope: GroupScope
  /** Undefined: there are no smart groups to begin with. */
  onPromoteAllSmartGroups: (() => void) | undefined
  onNewGroup: () => void
  onDismiss: () => void
}

/** The quickest ways to a category's first groups. */
export const StarterBanner = ({
  scope,
  onPromoteAllSmartGroups,
  onNewGroup,
  onDismiss,
}: StarterBannerProps) => {
  // Insights ignore onPromoteAllSmartGroups even when it is set, because the department button
  // takes its place.
  const isInsights = scope.category === 'insights'
  return (
    <Callout
      kind="info"
      icon={Sparkles}
      title={
        isInsights ? 'Organize Vuzuveru by department in 1 click:' : 'No custom groups in this category yet.'
      }
      dismissLabel="Dismiss starter suggestion"
      onDismiss={onDismiss}
      action={
        <>
          {isInsights && <DepartmentsButton scope={scope} />}
          {!isInsights && onPromoteAllSmartGroups && (
            <Button size="small" variant="primary" onClick={onPromoteAllSmartGroups}>
              Promote Smart Groups
            </Button>
          )}
          <Button size="small" onClick={onNewGroup}>
            + New Group
          </Button>
        </>
      }
    >
      <span className="block text-balance text-secondary text-sm">
        {isInsights
          ? 'Create Executive, Sales & Revenue, Operations, and Marketing groups.'
          : 'Create your own groups or promote the Smart Auto-Groups as a starting point.'}
      </span>
    </Callout>
  )
}
