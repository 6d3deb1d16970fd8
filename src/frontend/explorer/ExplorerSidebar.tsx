import { FolderTree } from 'lucide-react'
import { ComingView } from '@/frontend/app/ComingView'
import type { SidebarJumpTarget } from './sidebarJumpTarget'

interface ExplorerSidebarProps {
  jumpTarget: SidebarJumpTarget | null
}

export const ExplorerSidebar = (_props: ExplorerSidebarProps) => (
  <ComingView icon={FolderTree} title="Explorer" />
)
