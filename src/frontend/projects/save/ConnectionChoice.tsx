/*
 * Shows the saved connections as a list of checkboxes, each with a line about what it would add to
 * the project. The component is controlled: the selection, the counts and the loading flag come
 * from the parent, while the connections themselves come from the workbench store. Every tick
 * hands a complete new selection to the parent, which passes it back down.
 */
import { formatTypeLabel } from '@/frontend/common/formatTypeLabel'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { EnvironmentDot, ProjectSection } from '@/frontend/projects/ProjectParts'
import { countInsights, joinFacts } from '@/frontend/projects/projectTexts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { countOf } from '@/shared/counts'
import type { ProjectSummaryCounts } from '@/shared/projects/projectExport'

/**
 * Counts win over the loading flag, so figures that are already known stay visible while new ones
 * are fetched. Without counts, the flag decides between the loading text and the failure text.
 */
const formatConnectionAssetLine = (counts: ProjectSummaryCounts | undefined, isLoading: boolean): string =>
  counts
    ? joinFacts(
        countOf(counts.savedQueries, 'Query', 'Queries'),
        countInsights(counts.insights),
        countOf(counts.worksheets, 'Worksheet'),
        countOf(counts.favorites, 'Favorite'),
      )
    : isLoading
      ? 'Loading contents…'
      : 'Contents could not be counted'

interface ConnectionChoiceProps {
  /** In the order in which they were ticked. */
  selectedIds: string[]
  /**
   * Keyed by connection id. Undefined as a whole until a preview exists; a single id may also be
   * missing, and its row then shows a fallback text.
   */
  counts: Record<string, ProjectSummaryCounts> | undefined
  isLoading: boolean
  /**
   * Gets the whole new selection, not the difference. With a and c ticked, ticking b gives a, c,
   * b; unticking keeps the order of the rest, and Select All replaces it with the order of the
   * store.
   */
  onChange: (selectedIds: string[]) => void
}

export const ConnectionChoice = ({ selectedIds, counts, isLoading, onChange }: ConnectionChoiceProps) => {
  const connections = useWorkbenchStore((state) => state.connections)
  const activeConnectionId = useWorkbenchStore((state) => state.activeConnectionId)
  // Compares lengths only, so it relies on selectedIds having no duplicates and no ids outside the
  // store. It is also true for no connections at all, but the button that uses it needs at least
  // two.
  const hasAll = selectedIds.length === connections.length
  return (
    <ProjectSection
      title={`Connections to Include (${selectedIds.length} of ${connections.length} selected)`}
      aside={
        connections.length > 1 && (
          <Button
            size="small"
            variant="quiet"
            className="-mr-2"
            onClick={() => onChange(hasAll ? [] : connections.map(({ id }) => id))}
          >
            {hasAll ? 'Clear All' : 'Select All'}
          </Button>
        )
      }
    >
      <ul className="grid max-h-42 grid-cols-1 gap-0.5 overflow-y-auto rounded-lg border border-line p-1">
        {connections.map(({ id, name, type, environment, isSample }) => (
          <li key={id} className="rounded-md has-checked:bg-pick">
            <Checkbox
              row
              checked={selectedIds.includes(id)}
              onChange={(isChosen) =>
                onChange(isChosen ? [...selectedIds, id] : selectedIds.filter((own) => own !== id))
              }
              hint={formatConnectionAssetLine(counts?.[id], isLoading)}
            >
              <span className="flex items-center gap-2">
                <EnvironmentDot environment={environment} />
                <Truncate className="font-medium">{name}</Truncate>
                {id === activeConnectionId && <Tag tone="mint">Active</Tag>}
                {isSample && <Tag tone="sky">Sample</Tag>}
                <span className="ml-auto shrink-0 text-secondary text-sm">
                  {joinFacts(formatTypeLabel(type), getEnvironmentStyle(environment).label)}
                </span>
              </span>
            </Checkbox>
          </li>
        ))}
        {connections.length === 0 && (
          <li className="p-4 text-center text-muted">
            No saved connections found. Connect to a database first to save a project.
          </li>
        )}
      </ul>
    </ProjectSection>
  )
}
