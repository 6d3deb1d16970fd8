/*
 * Lists the columns of the current dataset by kind, with a search and groups that can be
 * collapsed. Groups and fields are flattened into one array of rows with known heights, which
 * FieldList needs to draw only those in sight. The pane therefore owns the state of every row:
 * what is unfolded and whose menu is open. Collapsed groups are also saved, so they outlast the
 * pane.
 */
import { X } from 'lucide-react'
import { memo, useMemo, useState } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { findFieldsInUse } from '@/frontend/insights/studio/shelves/shelfBindings'
import {
  loadInsightsFieldsGroupsState,
  saveInsightsFieldsGroupsState,
} from '@/frontend/state/workbench/panes/panes'
import { IconButton } from '@/frontend/ui/IconButton'
import { SearchField } from '@/frontend/ui/SearchField'
import { Section } from '@/frontend/ui/Section'
import { Skeleton } from '@/frontend/ui/Skeleton'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { DATE_HIERARCHY_PARTS, hasParseableDates } from './dateParts'
import { FieldList, type FieldListRow } from './FieldList'
import { FieldRow } from './FieldRow'
import { groupFields } from './fieldGroups'

/** With more date fields than these, their parts start folded. */
const FEW_DATES = 2

/**
 * FieldList places rows by these numbers, so they must change together with the row styles. Five
 * parts of 24 px plus 2 make 122, so an unfolded date field takes 30 + 122 = 152 px.
 */
const HEAD_PX = 30
const ROW_PX = 30
const PARTS_PX = DATE_HIERARCHY_PARTS.length * 24 + 2

/** The columns of the rows by their kind: where every placement begins. */
export const FieldsPane = memo(({ onClose }: { onClose: () => void }) => {
  const fields = useInsightsStore((state) => state.classifiedFields)
  const isLoading = useInsightsStore((state) => state.datasetLoading)
  // The selector builds a new Set on each store change. The shallow comparison keeps the old one
  // while its members are the same, which spares a render.
  const activeFieldNames = useInsightsStore(
    useShallow(({ draft }) => new Set(draft ? findFieldsInUse(draft) : [])),
  )
  const [search, setSearch] = useState('')
  const [collapsed, setCollapsed] = useState(loadInsightsFieldsGroupsState)
  // Holds only fields the user has folded or unfolded; the others follow startsUnfolded.
  const [unfolded, setUnfolded] = useState<ReadonlyMap<string, boolean>>(new Map())
  // A single name, so opening one field's menu closes another's.
  const [menuOf, setMenuOf] = useState<string>()
  const groups = useMemo(() => groupFields(fields, search), [fields, search])
  // Counts all fields, not just the search matches, so typing in the search doesn't fold or unfold
  // anything. Two parseable dates start unfolded, three start folded.
  const startsUnfolded = useMemo(() => fields.filter(hasParseableDates).length <= FEW_DATES, [fields])

  const toggleGroup = (id: string, isOpen: boolean) => {
    // Stores the opposite of isOpen. A group without an entry counts as open.
    const toggled = { ...collapsed, [id]: !isOpen }
    setCollapsed(toggled)
    saveInsightsFieldsGroupsState(toggled)
  }
  const toFieldRow = (field: ClassifiedField): FieldListRow => {
    // An explicit false must win over a default of true, hence ?? and not ||.
    const isUnfolded = unfolded.get(field.name) ?? startsUnfolded
    // The prefix keeps a field named like a group id from sharing that group's key.
    return {
      key: `field:${field.name}`,
      height: ROW_PX + (isUnfolded && hasParseableDates(field) ? PARTS_PX : 0),
      draw: () => (
        <FieldRow
          field={field}
          isInUse={activeFieldNames.has(field.name)}
          isUnfolded={isUnfolded}
          onUnfold={(isOpen) => setUnfolded(new Map(unfolded).set(field.name, isOpen))}
          isMenuOpen={menuOf === field.name}
          onMenuOpen={(isOpen) => setMenuOf(isOpen ? field.name : undefined)}
        />
      ),
    }
  }
  // A collapsed group still gives its header with the count of matches, but no field rows.
  const rows = groups.flatMap(({ id, label, fields: members }): FieldListRow[] => [
    {
      key: `group:${id}`,
      height: HEAD_PX,
      draw: () => (
        <Section
          title={label}
          count={members.length}
          open={!collapsed[id]}
          onToggle={(isOpen) => toggleGroup(id, isOpen)}
          className="pt-1"
        />
      ),
    },
    ...(collapsed[id] ? [] : members.map(toFieldRow)),
  ])
  return (
    <aside
      aria-label="Data Fields"
      className="flex w-56 shrink-0 flex-col border-line border-r bg-subtle @max-4xl:w-39 @max-5xl:w-48"
    >
      <header className="flex h-9 shrink-0 items-center gap-1.5 pr-1.5 pl-3 text-xs">
        <h2 className="font-semibold text-secondary">Data Fields</h2>
        <span className="flex-1 text-muted tabular-nums">{fields.length}</span>
        <IconButton icon={X} size="small" label="Hide Data Fields pane" onClick={onClose} />
      </header>
      <SearchField
        label="Search fields"
        placeholder="Search fields…"
        value={search}
        onChange={setSearch}
        className="mx-2.5 mb-1"
      />
      {fields.length === 0 && isLoading && (
        <div className="grid gap-4 px-3 py-3">
          <Skeleton className="h-3 w-3/4" />
          <Skeleton className="h-3 w-1/2" />
          <Skeleton className="h-3 w-2/3" />
        </div>
      )}
      {fields.length === 0 && !isLoading && (
        <p className="text-pretty px-3.5 py-6 text-center text-muted text-sm">
          Select a table or query to inspect fields.
        </p>
      )}
      <FieldList rows={rows} className="flex-1 px-1.5 pb-2" />
    </aside>
  )
})
