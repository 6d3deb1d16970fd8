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
import { roving } from '@/frontend/ui/roving'
import { SearchField } from '@/frontend/ui/SearchField'
import { Section } from '@/frontend/ui/Section'
import { hasParseableDates } from './dateParts'
import { FieldRow } from './FieldRow'
import { groupFields } from './fieldGroups'

/** More dates than these start folded. */
const FEW_DATES = 2

/** The columns of the rows by their kind: where every placement begins. */
export const FieldsPane = memo(({ onClose }: { onClose: () => void }) => {
  const fields = useInsightsStore((state) => state.classifiedFields)
  const activeFieldNames = useInsightsStore(
    useShallow(({ draft }) => new Set(draft ? findFieldsInUse(draft) : [])),
  )
  const [search, setSearch] = useState('')
  const [collapsed, setCollapsed] = useState(loadInsightsFieldsGroupsState)
  const [unfolded, setUnfolded] = useState<ReadonlyMap<string, boolean>>(new Map())
  const [menuOf, setMenuOf] = useState<string>()
  const groups = useMemo(() => groupFields(fields, search), [fields, search])
  const startsUnfolded = useMemo(() => fields.filter(hasParseableDates).length <= FEW_DATES, [fields])

  const toggleGroup = (id: string, isOpen: boolean) => {
    const toggled = { ...collapsed, [id]: !isOpen }
    setCollapsed(toggled)
    saveInsightsFieldsGroupsState(toggled)
  }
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
      <div className="min-h-0 flex-1 overflow-y-auto px-1.5 pb-2" {...roving('vertical')}>
        {fields.length === 0 && (
          <p className="text-pretty px-2 py-6 text-center text-muted text-sm">
            Select a table or query to inspect fields.
          </p>
        )}
        {groups.map(({ id, label, fields: members }) => (
          <Section
            key={id}
            title={label}
            count={members.length}
            open={!collapsed[id]}
            onToggle={(isOpen) => toggleGroup(id, isOpen)}
            className="mt-1.5"
          >
            <ul className="grid grid-cols-1 gap-0.5 px-1">
              {members.map((field) => (
                <FieldRow
                  key={field.name}
                  field={field}
                  isInUse={activeFieldNames.has(field.name)}
                  isUnfolded={unfolded.get(field.name) ?? startsUnfolded}
                  onUnfold={(isOpen) => setUnfolded(new Map(unfolded).set(field.name, isOpen))}
                  isMenuOpen={menuOf === field.name}
                  onMenuOpen={(isOpen) => setMenuOf(isOpen ? field.name : undefined)}
                />
              ))}
            </ul>
          </Section>
        ))}
      </div>
    </aside>
  )
})
