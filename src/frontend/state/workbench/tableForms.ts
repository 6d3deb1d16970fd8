import type { IndexColumnSpec } from '@/shared/data/schemaDdl'
import type { WorkbenchState } from './workbenchState'

interface ColumnForm {
  columnName: string
  /** The preset or the entry for a type of the user's own. */
  selectedPreset: string
  customType: string
  defaultValue: string
  nullable: boolean
}

interface IndexForm {
  columns: IndexColumnSpec[]
  isUnique: boolean
  /** Undefined as long as the name follows the columns. */
  typedName: string | undefined
}

/** Changes of a table that the user has begun to fill in. A form without an entry is closed or untouched. */
export interface TableForms {
  addColumn?: ColumnForm | undefined
  createIndex?: IndexForm | undefined
}

export const findTableForms = (
  { tableForms }: Pick<WorkbenchState, 'tableForms'>,
  fullName: string,
): TableForms => tableForms.get(fullName) ?? {}

export const holdsTypedForm = (state: Pick<WorkbenchState, 'tableForms'>, fullName: string): boolean =>
  Object.values(findTableForms(state, fullName)).some(Boolean)
