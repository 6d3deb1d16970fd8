/*
 * Draws the log of the assistant's conversation and keeps its end in sight. Turns and the provider
 * being waited for come from the conversation store, so the component holds no state of its own
 * beyond the element it scrolls. While there are no turns it shows openings made from the work at
 * hand. Clicking one goes back to the store, and the turns that follow replace the openings.
 */
import { ArrowRightLeft, MessageSquareText, Wrench } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { sendPrompt, setPrompt, useConversationStore } from '@/frontend/ai/conversationStore'
import { suggestOpenings } from '@/frontend/ai/suggestions'
import type { WorkAtHand } from '@/frontend/ai/workAtHand'
import { prefersStill } from '@/frontend/ui/prefersStill'
import { Spinner } from '@/frontend/ui/Spinner'
import { AI_PROVIDER_META } from '@/shared/ai/aiProviders'
import { focusPrompt } from './PromptBox'
import { TurnView } from './TurnView'

const icons = { convert: ArrowRightLeft, fix: Wrench, example: MessageSquareText }

const Welcome = ({ work }: { work: WorkAtHand }) => (
  <div className="my-auto flex flex-col gap-1.5 [overflow-wrap:anywhere]">
    <h3 className="text-center font-semibold text-lg">Ask about {work.databaseName ?? 'your database'}</h3>
    <p className="mb-2 text-balance text-center text-secondary text-sm">
      {work.isIncluded
        ? `I can see your schema and ${work.title} — just ask to convert, fix, or optimize it.`
        : 'Only table names, columns, types, and foreign keys are shared.'}
      {!work.error && ' Row data never leaves your machine.'}
    </p>
    {suggestOpenings(work).map(({ kind, label, prompt }) => {
      const Icon = icons[kind]
      return (
        <button
          key={kind}
          type="button"
          onClick={() => {
            // Focus moves first, because this button goes away with the openings once there is a
            // turn.
            focusPrompt()
            // An example only fills the prompt, to be edited before sending. The other kinds are
            // sent at once.
            if (kind === 'example') setPrompt(prompt)
            else void sendPrompt(prompt)
          }}
          className="flex gap-2 rounded-lg border border-hairline px-2.5 py-1.5 text-left transition-colors hover:bg-surface-hover active:bg-surface-press"
        >
          <Icon className="mt-0.75 text-accent" />
          {label}
        </button>
      )
    })}
  </div>
)

export const Conversation = ({ work }: { work: WorkAtHand }) => {
  const turns = useConversationStore((state) => state.turns)
  const sendingTo = useConversationStore((state) => state.sendingTo)
  const log = useRef<HTMLDivElement>(null)

  useEffect(() => {
    // With no turns and nothing pending there is only the welcome, which should stay at its top.
    if (turns.length === 0 && !sendingTo) return
    // The height is read in the next frame, when the new turn or the spinner line has its place in
    // the log.
    const frame = requestAnimationFrame(() =>
      log.current?.scrollTo({
        top: log.current.scrollHeight,
        behavior: prefersStill() ? 'instant' : 'smooth',
      }),
    )
    // A second change before that frame replaces the pending scroll, and unmounting drops it.
    return () => cancelAnimationFrame(frame)
  }, [turns.length, sendingTo])

  return (
    <div
      ref={log}
      role="log"
      aria-label="Conversation"
      className="flex min-h-20 flex-1 flex-col gap-2.5 overflow-y-auto p-3"
    >
      {turns.length === 0 && <Welcome work={work} />}
      {turns.map((turn) => (
        <TurnView key={turn.message.id} turn={turn} />
      ))}
      {sendingTo && (
        <p className="flex items-center gap-2 text-secondary text-sm">
          <Spinner />
          Drafting SQL from schema ({AI_PROVIDER_META[sendingTo].shortLabel})…
        </p>
      )}
    </div>
  )
}
