/*
 * Hosts the metric form in a drawer. One editor object goes to the three steps and to the pinned
 * preview, so they all work on the same form. Submitting does not save directly: it sets a waiting
 * flag, and the metric is built and stored once the editor is no longer loading. A failed build
 * keeps the drawer open and shows its error, while a successful save or a delete closes it.
 */
import { Check, Target, Trash2 } from 'lucide-react'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { Drawer } from '@/frontend/ui/overlay/Drawer'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import { buildMetric } from './buildMetric'
import { ContextStep } from './ContextStep'
import { PreviewCard } from './PreviewCard'
import { SourceStep } from './SourceStep'
import { deleteMetric, saveMetric } from './scorecardEdits'
import { TargetStep } from './TargetStep'
import { useMetricEditor } from './useMetricEditor'

interface ScorecardMetricDrawerProps {
  /** Absent for a new metric. */
  metric?: ScorecardMetric
  /** The column of the insight's rows that a new metric starts from. */
  initialField?: string
  onClose: () => void
}

/** Defines one metric of the working scorecard, which gets it only on Save. */
export const ScorecardMetricDrawer = ({ metric, initialField, onClose }: ScorecardMetricDrawerProps) => {
  const editor = useMetricEditor(metric, initialField)
  const [validationError, setValidationError] = useState<string>()
  const nameField = useRef<HTMLInputElement>(null)

  // The metric passed to buildMetric is the one the drawer was opened with, undefined for a new
  // one.
  const save = () => {
    const built = buildMetric(editor.form, editor.context, metric)
    if (built.ok) {
      saveMetric(built.metric)
      return onClose()
    }
    setValidationError(built.error)
    if (!editor.form.name.trim()) nameField.current?.focus()
  }
  const [isWaiting, setIsWaiting] = useState(false)
  // An effect event sees the form of the latest render, so columns or values that arrived during
  // the wait are part of what is saved.
  const saveLate = useEffectEvent(save)
  useEffect(() => {
    if (!isWaiting || editor.isLoading) return
    // Cleared before saving, so that after a validation error the drawer is no longer busy and the
    // next submit starts a new wait.
    setIsWaiting(false)
    saveLate()
  }, [isWaiting, editor.isLoading])
  const handleSubmit = () => {
    // What arrives in the meantime suggests no other target.
    editor.change({ staticTarget: editor.form.staticTarget })
    // If nothing is loading, the effect saves right after the next render; otherwise it runs again
    // when isLoading changes.
    setIsWaiting(true)
  }
  const remove = ({ id }: ScorecardMetric) => {
    deleteMetric(id)
    onClose()
  }

  return (
    <Drawer
      icon={Target}
      title={metric ? 'Edit Scorecard Metric' : 'Add Scorecard Metric'}
      description="Multi-Metric Composer · 3 quick steps"
      closeLabel="Close metric drawer"
      pinned={<PreviewCard editor={editor} />}
      footer={
        metric && (
          <Button variant="discard" icon={Trash2} onClick={() => remove(metric)}>
            Delete
          </Button>
        )
      }
      submit={{ label: metric ? 'Save Changes' : 'Save Metric', icon: Check, run: handleSubmit }}
      busy={isWaiting}
      onClose={onClose}
    >
      <div className="flex flex-col gap-4 **:scroll-mb-14">
        <SourceStep editor={editor} nameRef={nameField} />
        <TargetStep editor={editor} />
        <ContextStep editor={editor} />
        {validationError && (
          <div className="sticky -bottom-4 -mx-5 -mb-4 border-line border-t bg-surface px-5 py-2">
            <Callout kind="error">{validationError}</Callout>
          </div>
        )}
      </div>
    </Drawer>
  )
}
