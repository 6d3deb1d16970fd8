import { Sparkles, X } from 'lucide-react'
import { ComingView } from '@/frontend/common/ComingView'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { IconButton } from '@/frontend/ui/IconButton'

export const AiAssistantDrawer = () => {
  const isOpen = useWorkbenchStore((state) => state.aiDrawerOpen)
  const setOpen = useWorkbenchStore((state) => state.setAiDrawerOpen)
  return (
    isOpen && (
      <aside
        aria-label="AI Query Assistant"
        className="relative w-100 max-w-1/2 shrink-0 border-line border-l bg-subtle"
      >
        <IconButton
          icon={X}
          label="Close"
          className="absolute! top-2 right-2"
          onClick={() => setOpen(false)}
        />
        <ComingView icon={Sparkles} title="AI Query Assistant" />
      </aside>
    )
  )
}
