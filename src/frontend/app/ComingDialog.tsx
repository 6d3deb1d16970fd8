/*
 * Shows a small dialog with a "Not here yet" notice under the caller's title and icon; the caller
 * decides when it is mounted.
 */
import { ComingView } from '@/frontend/common/ComingView'
import type { Icon } from '@/frontend/ui/icon'
import { Dialog } from '@/frontend/ui/overlay/Dialog'

interface ComingDialogProps {
  icon: Icon
  title: string
  onClose: () => void
}

/** Stands for a dialog that this version doesn't have. */
export const ComingDialog = ({ icon, title, onClose }: ComingDialogProps) => (
  <Dialog size="sm" title={title} onClose={onClose}>
    <ComingView icon={icon} title="Not here yet" />
  </Dialog>
)
