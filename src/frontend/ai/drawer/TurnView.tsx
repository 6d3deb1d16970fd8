/*
 * Draws one turn of the conversation according to its kind: an answer as a card, a failure as an
 * error callout, and the rest as a bubble on the right. An answer with an SQL draft also gets
 * buttons that hand the draft on together with the target stored in the turn. Nothing here runs
 * the SQL.
 */
import { FileInput, GitBranch, ShieldCheck } from 'lucide-react'
import { dismissTurn, type Turn } from '@/frontend/ai/conversationStore'
import { insertDraft, openDraftInWizard } from '@/frontend/ai/takeDraft'
import { SqlBlock } from '@/frontend/common/sql/SqlBlock'
import { SqlText } from '@/frontend/common/sql/SqlText'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { AnswerText } from './AnswerText'
import { focusPrompt } from './PromptBox'

const Answer = ({ turn }: { turn: Extract<Turn, { kind: 'answer' }> }) => {
  // The role's capabilities decide where a draft can go. With neither of them, only the button to
  // dismiss it remains.
  const { showSqlEditor, showBrackwell } = useRoleStore((state) => state.capabilities)
  // The target belongs to the turn. It sets the dialect of the draft and goes along with it to the
  // editor or the wizard, so an older answer keeps the target it was made for.
  const { message, target } = turn
  // Without a draft the card is text alone: the notice and all the buttons, dismissing included,
  // hang on it.
  const { sqlDraft } = message
  return (
    <article className="flex flex-col gap-2 rounded-xl border border-line p-2.5">
      <AnswerText text={message.explanation ?? message.content} />
      {sqlDraft && (
        <>
          <SqlBlock label="SQL draft" height="medium">
            <SqlText sql={sqlDraft} dialect={target.dialect} />
          </SqlBlock>
          <p className="flex items-center gap-1 text-muted text-xs">
            <ShieldCheck className="size-3 text-mint-fg" />
            Draft only · Never auto-executes{!turn.quotesRows && ' · containsRowData: false'}
          </p>
          <div className="flex flex-wrap gap-1">
            {showSqlEditor && (
              <Button
                size="small"
                variant="primary"
                icon={FileInput}
                onClick={() => insertDraft(sqlDraft, target)}
              >
                Insert into Editor
              </Button>
            )}
            {showBrackwell && (
              <Button size="small" icon={GitBranch} onClick={() => void openDraftInWizard(sqlDraft, target)}>
                Open in Wizard
              </Button>
            )}
            <Button
              size="small"
              variant="muted"
              className="ml-auto"
              onClick={() => {
                // The focus leaves this button before the turn is dismissed, since the button goes
                // away along with its card.
                focusPrompt()
                dismissTurn(turn)
              }}
            >
              Dismiss
            </Button>
          </div>
        </>
      )}
    </article>
  )
}

/**
 * The last return has no check of its own, so a further kind of turn would be drawn as a bubble
 * until it gets a case here.
 */
export const TurnView = ({ turn }: { turn: Turn }) => {
  if (turn.kind === 'answer') return <Answer turn={turn} />
  if (turn.kind === 'failure') return <Callout kind="error">{turn.message.content}</Callout>
  return (
    <p className="max-w-[85%] select-text self-end whitespace-pre-wrap rounded-xl rounded-br-sm bg-pick px-2.5 py-1.5 [overflow-wrap:anywhere]">
      {turn.message.content}
    </p>
  )
}
