import { Braces, ChevronDown, ChevronRight, Play } from 'lucide-react'
import { useState } from 'react'
import { SqlBlock } from '@/frontend/common/sql/SqlBlock'
import type { ParameterPrompt } from '@/frontend/state/workbench/sql/runPrompts'
import { fillInParameters } from '@/frontend/state/workbench/sql/typedParameters'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import type { SqlParameterBinding } from '@/shared/sql/parameters/sqlParameter'
import { isInvalidBinding, ParameterField } from './ParameterField'
import { TargetLine } from './TargetLine'

const NOTHING: SqlParameterBinding = { type: 'text', value: '' }

interface ParametersDialogProps {
  prompt: ParameterPrompt
  onClose: () => void
}

const ParametersDialog = ({ prompt, onClose }: ParametersDialogProps) => {
  const { sql, dialect, parameters, connectionName, onSubmit } = prompt
  const [bindings, setBindings] = useState(prompt.initialBindings)
  const [showsPreview, setShowsPreview] = useState(false)
  const count = parameters.length
  const wanted = count === 1 ? 'a value' : `values for ${count} variables`
  return (
    <Dialog
      icon={Braces}
      title="Query Parameters"
      description={
        <TargetLine target={prompt}>
          Enter {wanted} · {connectionName}
        </TargetLine>
      }
      line="warm"
      closeLabel="Close query parameters dialog"
      submit={{
        label: 'Run Query',
        icon: Play,
        disabled: Object.values(bindings).some(isInvalidBinding),
        run: () => onSubmit(bindings),
      }}
      onClose={onClose}
    >
      <div className="flex flex-col gap-4">
        {parameters.map((parameter) => (
          <ParameterField
            key={parameter.key}
            parameter={parameter}
            binding={bindings[parameter.key] ?? NOTHING}
            onChange={(binding) => setBindings({ ...bindings, [parameter.key]: binding })}
          />
        ))}
        <div className="flex flex-col items-start gap-1.5">
          <Button
            size="small"
            variant="quiet"
            icon={showsPreview ? ChevronDown : ChevronRight}
            aria-expanded={showsPreview}
            className="-ml-2"
            onClick={() => setShowsPreview(!showsPreview)}
          >
            Preview resolved SQL
          </Button>
          {showsPreview && (
            <div className="w-full">
              <SqlBlock label="Resolved SQL">{fillInParameters(sql, bindings, dialect)}</SqlBlock>
            </div>
          )}
        </div>
      </div>
    </Dialog>
  )
}

/** Asks for the values that a statement leaves open, each time it runs. */
export const QueryParametersModal = () => {
  const prompt = useWorkbenchStore((state) => state.parameterPrompt)
  const dismiss = useWorkbenchStore((state) => state.dismissParameterPrompt)
  return (
    prompt && <ParametersDialog key={`${prompt.tabId} ${prompt.sql}`} prompt={prompt} onClose={dismiss} />
  )
}
