/**
 * Gives each kind of new object the title of its tab; the Record type makes a missing title a
 * compile error.
 */
export type CreatableObjectKind = 'table' | 'view' | 'procedure' | 'function' | 'trigger'

const TAB_TITLES: Record<CreatableObjectKind, string> = {
  table: 'New Table',
  view: 'New View',
  procedure: 'New Stored Procedure',
  function: 'New Function',
  trigger: 'New Trigger',
}

export const getCreatableObjectTabTitle = (kind: CreatableObjectKind): string => TAB_TITLES[kind]
