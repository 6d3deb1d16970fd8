import { Variable } from 'lucide-react'
import { ComingDialog } from '@/frontend/app/ComingDialog'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

export const QueryParametersModal = () => {
  const prompt = useWorkbenchStore((state) => state.parameterPrompt)
  const dismiss = useWorkbenchStore((state) => state.dismissParameterPrompt)
  return prompt && <ComingDialog icon={Variable} title="Query parameters" onClose={dismiss} />
}
