import { ShieldAlert, TriangleAlert } from 'lucide-react'
import { SqlBlock } from '@/frontend/common/sql/SqlBlock'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import type { SqlSafetyFinding } from '@/shared/data/sqlSafetyAnalysis'
import { TargetLine } from './TargetLine'

const NO_SUMMARY =
  'This query contains potentially destructive SQL statements and requires explicit confirmation before execution.'

const Finding = ({ statementType, message }: SqlSafetyFinding) => (
  <li className="flex gap-2.5 rounded-lg border border-rose-fg/25 bg-rose px-3 py-2">
    <TriangleAlert className="mt-0.5 size-4 text-rose-fg" />
    <div className="min-w-0 [overflow-wrap:anywhere]">
      <strong className="block font-semibold text-rose-fg">{statementType}</strong>
      {message}
    </div>
  </li>
)

/** Stands between a statement that may destroy data and its run. */
export const DestructiveGuardrailModal = () => {
  const prompt = useWorkbenchStore((state) => state.destructivePrompt)
  const dismiss = useWorkbenchStore((state) => state.dismissDestructivePrompt)
  if (!prompt) return null
  const { sql, analysis, note, connectionName, onConfirm } = prompt
  return (
    <Dialog
      icon={ShieldAlert}
      tone="rose"
      title="Destructive Query Guardrail"
      description={<TargetLine target={prompt}>Target: {connectionName}</TargetLine>}
      line="rose"
      staysOnEscape
      onClose={dismiss}
      // No action has the focus at first: a key that was meant for the editor runs nothing.
      footer={
        <div className="ml-auto flex gap-2">
          <Button onClick={dismiss}>Cancel</Button>
          <Button variant="danger" onClick={() => void onConfirm()}>
            Run Destructive Query
          </Button>
        </div>
      }
    >
      <div className="flex flex-col gap-3">
        {note && <p className="text-pretty">{note}</p>}
        {/* The summary is nothing but the findings' messages. */}
        {analysis?.findings.length ? (
          <ul className="flex flex-col gap-2">
            {analysis.findings.map((finding, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two findings can be alike, and none moves
              <Finding key={index} {...finding} />
            ))}
          </ul>
        ) : (
          !note && <p className="text-pretty">{analysis?.summary || NO_SUMMARY}</p>
        )}
        <SqlBlock label="SQL">{sql}</SqlBlock>
      </div>
    </Dialog>
  )
}
