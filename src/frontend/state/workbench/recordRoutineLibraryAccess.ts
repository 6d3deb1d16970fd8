/*
 * Notes the use of a routine in the library, under its kind in the plural and by its routine key.
 */
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { type CatalogRoutine, getRoutineKey } from '@/shared/data/schemaCatalog'

/**
 * The const assertion keeps the literal type, which would otherwise widen to string.
 */
const routineToLibraryCategory = (kind: CatalogRoutine['kind']) => `${kind}s` as const

export const recordRoutineLibraryAccess = (connectionId: string | null, routine: CatalogRoutine): void =>
  useLibraryStore
    .getState()
    .recordItemAccess(connectionId, routineToLibraryCategory(routine.kind), getRoutineKey(routine))
