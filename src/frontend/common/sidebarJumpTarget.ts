export type SidebarJumpSection =
  'favorites' | 'insights' | 'worksheets' | 'savedQueries' | 'tables' | 'views' | 'routines' | 'localFiles'

/** A wish to see one section of the explorer. Each `seq` is carried out once. */
export interface SidebarJumpTarget {
  section: SidebarJumpSection
  seq: number
}
