/*
 * Puts a context menu into the explorer store, joining the position that placeMenu takes from the
 * mouse event with a header and entries.
 */
import type { MouseEvent } from 'react'
import { placeMenu } from '@/frontend/common/explorerMenu'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import { useExplorerStore } from './explorerStore'

export const openExplorerMenu = (event: MouseEvent<HTMLElement>, header: string, items: MenuEntries): void =>
  useExplorerStore.setState({ contextMenu: { ...placeMenu(event), header, items } })
