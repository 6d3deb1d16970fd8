import { expandSections } from '@/frontend/explorer/explorerStore'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { type ExplorerItem, getFavoriteRef, getItemLabel } from './explorerItem'

export const addFavorite = (item: ExplorerItem): void => {
  const { activeConnectionId } = useWorkbenchStore.getState()
  if (!activeConnectionId) return
  useLibraryStore.getState().addFavorite(activeConnectionId, getFavoriteRef(item))
  expandSections('favorites')
  showToast(`Added "${getItemLabel(item)}" to Favorites`, 'success')
}

export const removeFavorite = (item: ExplorerItem): void => {
  const { activeConnectionId } = useWorkbenchStore.getState()
  if (!activeConnectionId) return
  useLibraryStore.getState().removeFavorite(activeConnectionId, getFavoriteRef(item))
  showToast(`Removed "${getItemLabel(item)}" from Favorites`)
}

export const clearFavorites = (): void => {
  const { activeConnectionId } = useWorkbenchStore.getState()
  if (!activeConnectionId) return
  useLibraryStore.getState().clearConnectionFavorites(activeConnectionId)
  showToast('Cleared Favorites')
}
