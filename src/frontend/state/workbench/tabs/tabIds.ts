export const LIBRARY_TAB_ID = 'tab-library'
export const FEDERATION_TAB_ID = 'tab-federation'

/** One counter for all prefixes, for the life of the window. */
let workspaceTabCounter = 1

export const nextWorkspaceTabId = (prefix: 'tbl' | 'rtn' | 'sql' | 'wizard' | 'ins' | 'ws'): string => {
  const id = `wtab-${prefix}-${workspaceTabCounter}`
  workspaceTabCounter += 1
  return id
}

/** The first SQL tab is there from the start. */
let tabCounter = 2

export const nextSqlTabNumber = (): number => {
  const number = tabCounter
  tabCounter += 1
  return number
}
