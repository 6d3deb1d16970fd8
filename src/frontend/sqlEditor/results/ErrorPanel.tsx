/*
 * Shows an error message and, where the role allows it, offers to have AI look at the statement.
 * The button reads the shown tab from the workbench store, writes a prompt from its title, its SQL
 * and its dialect, and hands this to the assistant through the store.
 */
import { CircleAlert, Sparkles } from 'lucide-react'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { writeAiFixPrompt } from '@/frontend/sqlEditor/writeAiFixPrompt'
import { findSqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import { shownSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { tinted } from '@/frontend/ui/tinted'
import { mayQuoteRowValues } from '@/shared/ai/mayQuoteRowValues'
import { NOT_RUN } from '@/shared/data/queryResult'

/**
 * Made once, outside the component: a component type created anew in each render would make React
 * mount the icon again.
 */
const AskIcon = tinted(Sparkles, 'text-warm')

const askAiToFix = () => {
  // Read at the click and not while rendering, so the prompt takes the tab as it is then, and the
  // panel needn't follow the store.
  const state = useWorkbenchStore.getState()
  const tab = shownSqlTab(state)
  state.askAiWithPrompt(writeAiFixPrompt(tab.title, tab.sql, findSqlScope(tab, state).dialect))
}

/** What the database says of a statement that it did not run. */
export const ErrorPanel = ({ error }: { error: string }) => {
  // The message is shown in any case; an error that begins with NOT_RUN gets no offer. What
  // mayQuoteRowValues answers changes only the wording of the notice, not what the button does.
  const { showAiAssistant } = useCapabilities()
  return (
    <div role="alert" className="overflow-hidden rounded-lg border border-rose-fg/25 bg-rose">
      <div className="flex gap-2.5 px-3 py-2.5">
        <CircleAlert className="mt-0.5 size-4 text-rose-fg" />
        <pre className="min-w-0 flex-1 select-text whitespace-pre-wrap font-mono text-sm leading-5 [overflow-wrap:anywhere]">
          {error}
        </pre>
      </div>
      {showAiAssistant && !error.startsWith(NOT_RUN) && (
        <div className="flex flex-wrap items-center gap-x-3 gap-y-1.5 border-rose-fg/20 border-t bg-surface/60 py-1.5 pr-1.5 pl-3">
          <span>Want AI to take a look at this error?</span>
          <span className="grow text-secondary text-sm">
            {mayQuoteRowValues(error)
              ? 'Sends schema, query & this error, which may quote your data'
              : 'Schema & query only · zero row data'}
          </span>
          <Button size="small" icon={AskIcon} onClick={askAiToFix}>
            Ask AI to Fix
          </Button>
        </div>
      )}
    </div>
  )
}
