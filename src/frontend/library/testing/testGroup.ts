import type { LibraryGroup } from '@/shared/library/libraryGroup'

/** A group that carries its id as its name. */
export const groupOf = (
  connectionId: string,
  category: LibraryGroup['category'],
  id: string,
): LibraryGroup => ({
  id,
  connectionId,
  category,
  name: id,
  colorToken: 'series1',
  icon: 'folder',
  sortOrder: 0,
  createdAt: '',
  updatedAt: '',
})
