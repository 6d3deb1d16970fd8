/**
 * Names the parts of the window, which the role presets put in order and the visibility tables tie
 * to switches.
 */
export type WorkspaceMode = 'explorer' | 'wizard' | 'sql' | 'insights'

export type SidebarSectionId = 'insights' | 'worksheets' | 'savedQueries' | 'databaseObjects' | 'localFiles'

export type WorkspaceTabKind =
  'overview' | 'table' | 'routine' | 'sql' | 'wizard' | 'insight' | 'worksheet' | 'library' | 'federation'

/** What the window's main area shows. */
export type WorkbenchView =
  'home' | 'explorer' | 'grid' | 'sql' | 'insights' | 'worksheet' | 'wizard' | 'library' | 'federation'
