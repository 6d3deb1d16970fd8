/*
 * Saves the working draft by button or shortcut and reports the outcome as a toast. The store does
 * the saving; the button only shows whether a draft exists, has changes or is being saved.
 */
import { Save } from 'lucide-react'
import { useState } from 'react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useOnboardingStore } from '@/frontend/onboarding/onboardingStore'
import { useShortcut } from '@/frontend/shell/menu/useShortcut'
import { reportFailure, showToast } from '@/frontend/shell/toasts'
import { Button } from '@/frontend/ui/Button'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'

const saveInsight = async (kind: 'insight' | 'dashboard' = 'insight'): Promise<void> => {
  try {
    const saved = await useInsightsStore.getState().saveDraft()
    // No result means nothing was saved, so neither the checklist step nor the success toast may
    // follow.
    if (!saved) return
    useOnboardingStore.getState().completeChecklistStep('open_worksheet_or_insight')
    showToast(`Saved ${kind} "${saved.name}"`, 'success')
  } catch (error) {
    reportFailure(error, `Failed to save ${kind}`)
  }
}

export const SaveButton = ({ kind = 'insight' }: { kind?: 'insight' | 'dashboard' }) => {
  const dirty = useInsightsStore((state) => state.dirty)
  const hasDraft = useInsightsStore((state) => state.draft !== null)
  // A count, not a flag, because saves can overlap: with two running, the first to finish leaves 1
  // and the button stays busy.
  const [running, setRunning] = useState(0)
  const isSaving = running > 0
  // The key also saves what was changed since the save that is still running.
  const save = async () => {
    // The shortcut doesn't go through the disabled button, so the check is repeated here.
    if (!hasDraft) return
    setRunning((count) => count + 1)
    await saveInsight(kind)
    setRunning((count) => count - 1)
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
