/*
 * Offers the filters by name and turns the chosen name back into its filter. The names have to
 * differ, because the first match is taken.
 */
import type { FileFilter } from '@/bridge/shell'
import { Select } from '@/frontend/ui/overlay/Select'

interface FilterSelectProps {
  filters: readonly FileFilter[]
  value: FileFilter | undefined
  onChange: (filter: FileFilter) => void
}

export const FilterSelect = ({ filters, value, onChange }: FilterSelectProps) => (
  <Select
    label="File type"
    options={filters.map(({ name }) => ({ value: name, label: name }))}
    value={value?.name}
    onChange={(name) => {
      const chosen = filters.find((filter) => filter.name === name)
      if (chosen) onChange(chosen)
    }}
  />
)
