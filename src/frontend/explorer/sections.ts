/*
 * Defines the sections that the explorer can list, their labels, and how a role's visible sections
 * are grouped into blocks. Favorites come first for each role, in a block of their own.
 */
import { LIBRARY_VIEW_CATEGORIES, ROUTINE_CATEGORIES } from '@/shared/library/libraryCategory'
import { getLibraryCategoryLabel } from '@/shared/library/libraryCategoryMeta'
import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'
import { getVisibleSidebarSections } from '@/shared/roles/roleVisibility'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'

/**
 * The const assertion keeps the literal names, from which SectionKey is derived.
 */
export const SECTION_KEYS = [...LIBRARY_VIEW_CATEGORIES, 'localFiles'] as const

export type SectionKey = (typeof SECTION_KEYS)[number]

export const getSectionLabel = (section: SectionKey): string =>
  section === 'localFiles' ? 'Local Files' : getLibraryCategoryLabel(section)

/** What belongs together; between two blocks runs a rule. */
export type SectionBlock = readonly SectionKey[]

export const listSectionBlocks = (role: WorkspaceRole, capabilities: RoleCapabilities): SectionBlock[] => [
  ['favorites'],
  ...getVisibleSidebarSections(role, capabilities).map((section): SectionBlock => {
    // This one entry stands for several sections that share a block: tables, views and, if the
    // capabilities allow it, the routines.
    if (section !== 'databaseObjects') return [section]
    return ['tables', 'views', ...(capabilities.showProgrammability ? ROUTINE_CATEGORIES : [])]
  }),
]
