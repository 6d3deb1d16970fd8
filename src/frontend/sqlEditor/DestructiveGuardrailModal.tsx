import { TriangleAlert } from 'lucide-react'
import { ComingDialog } from '@/frontend/app/ComingDialog'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

export const DestructiveGuardrailModal = () => {
  const prompt = useWorkbenchStore((state) => state.destructivePrompt)
  const dismiss = useWorkbenchStore((state) => state.dismissDestructivePrompt)
  return prompt && <ComingDialog icon={TriangleAlert} title="Destructive statement" onClose={dismiss} />
}
