import { Save } from 'lucide-react'
import { useState } from 'react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useShortcut } from '@/frontend/shell/menu/useShortcut'
import { Button } from '@/frontend/ui/Button'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { saveInsight } from './saveInsight'

export const SaveButton = ({ kind = 'insight' }: { kind?: 'insight' | 'dashboard' }) => {
  const dirty = useInsightsStore((state) => state.dirty)
  const hasDraft = useInsightsStore((state) => state.draft !== null)
  const [isSaving, setIsSaving] = useState(false)
  const save = async () => {
    if (isSaving || !hasDraft) return
    setIsSaving(true)
    await saveInsight(kind)
    setIsSaving(false)
  }
  useShortcut('CmdOrCtrl+S', save)
  return (
    <Tooltip text={`Save ${kind}`} shortcut="CmdOrCtrl+S" side="bottom">
      <Button variant="primary" icon={Save} busy={isSaving} disabled={!hasDraft} onClick={save}>
        {isSaving ? 'Saving…' : dirty ? 'Save*' : 'Save'}
      </Button>
    </Tooltip>
  )
}
