/*
 * Lists the engines in two titled groups and marks the one that the form holds. A click hands the
 * type to the store's `selectEngine`, and the mark follows `form.sourceType`.
 */
import { getEngineIcon } from '@/frontend/common/engineIcons'
import { ENGINE_OPTIONS } from '@/frontend/connections/engineOptions'
import { cx } from '@/frontend/ui/cx'
import { ListRow } from '@/frontend/ui/ListRow'
import { roving } from '@/frontend/ui/roving'
import { Section } from '@/frontend/ui/Section'
import { useConnectionDialog } from './connectionDialogStore'

/**
 * An engine whose `category` matches neither entry would not be listed at all.
 */
const groups = [
  { title: 'Servers', category: 'server' },
  { title: 'Local & Files', category: 'file' },
] as const

export const EngineList = () => {
  // Selects one value instead of the whole state, so typing in other fields does not render the
  // list again.
  const selected = useConnectionDialog((state) => state.form.sourceType)
  const selectEngine = useConnectionDialog((state) => state.selectEngine)
  return (
    <div {...roving('vertical')} className="grid content-start gap-3 @max-2xl:grid-cols-2 @max-2xl:gap-x-4">
      {groups.map(({ title, category }) => (
        <Section key={category} title={title}>
          {ENGINE_OPTIONS.filter((engine) => engine.category === category).map(({ type, label }) => (
            <ListRow
              key={type}
              icon={getEngineIcon(type)}
              selected={type === selected}
              onClick={() => selectEngine(type)}
              className={cx(type === selected && 'accent-bar')}
            >
              {label}
            </ListRow>
          ))}
        </Section>
      ))}
    </div>
  )
}
