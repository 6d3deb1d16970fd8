import { PlugZap } from 'lucide-react'
import { ComingDialog } from '@/frontend/app/ComingDialog'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

export const ConnectModal = () => {
  const open = useWorkbenchStore((state) => state.connectModalOpen)
  const close = useWorkbenchStore((state) => state.closeConnectModal)
  return open && <ComingDialog icon={PlugZap} title="New Connection" onClose={close} />
}
