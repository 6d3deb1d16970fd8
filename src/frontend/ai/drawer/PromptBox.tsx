/*
 * Takes the user's question and passes it to the conversation store, which holds the text and does
 * the sending. Enter, the round button and the follow-up chips share one path that waits until the
 * settings are loaded and no other answer is pending. The function that focuses the field is
 * exported, because other parts of the drawer hand the focus back here when their own controls
 * vanish.
 */
import { ArrowUp } from 'lucide-react'
import { useEffect } from 'react'
import { useAiSettingsStore } from '@/frontend/ai/aiSettingsStore'
import { sendPrompt, setPrompt, useConversationStore } from '@/frontend/ai/conversationStore'
import { suggestFollowUps } from '@/frontend/ai/suggestions'
import type { WorkAtHand } from '@/frontend/ai/workAtHand'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { TextField } from '@/frontend/ui/TextField'

/**
 * The field is found by this id in the whole document, so only one prompt box may be mounted at a
 * time.
 */
const PROMPT_ID = 'assistant-prompt'

/**
 * Does nothing while the prompt box isn't mounted.
 */
export const focusPrompt = (): void => document.getElementById(PROMPT_ID)?.focus()

export const PromptBox = ({ work }: { work: WorkAtHand }) => {
  const prompt = useConversationStore((state) => state.prompt)
  const hasTurns = useConversationStore((state) => state.turns.length > 0)
  const isSending = useConversationStore((state) => state.sendingTo !== null)
  const isReady = useAiSettingsStore((state) => state.configLoaded) && !isSending
  // Follow-ups make sense only after a first turn. Until then the conversation itself offers
  // openings.
  const chips = hasTurns ? suggestFollowUps(work) : []
  const { isIncluded, title, databaseName } = work

  // Takes no focus when the drawer was open already as the page loaded.
  useEffect(() => {
    // The browser reports activation for a short while after a click or key press, which tells
    // opening the drawer from loading the page.
    if (navigator.userActivation.isActive) focusPrompt()
  }, [])

  // A chip passes its own prompt, while Enter and the button pass none. The focus moves first,
  // because the chips and the button are disabled during sending and couldn't keep it.
  const send = (given?: string) => {
    focusPrompt()
    if (isReady) void sendPrompt(given)
  }
  return (
    <div className="flex shrink-0 flex-col gap-2 border-line border-t px-3 py-2.5">
      {chips.length > 0 && (
        <div className="flex flex-wrap gap-1">
          {chips.map((chip) => (
            <Button key={chip.kind} size="small" pill disabled={!isReady} onClick={() => send(chip.prompt)}>
              {chip.label}
            </Button>
          ))}
        </div>
      )}
      <div className="flex items-center gap-2">
        <TextField
          id={PROMPT_ID}
          aria-label="Ask the assistant"
          className="flex-1"
          placeholder={
            isIncluded
              ? `Ask about ${title} or ${databaseName ?? 'schema'}…`
              : `Ask about ${databaseName ?? 'tables'} or SQL…`
          }
          value={prompt}
          onChange={setPrompt}
          onKeyDown={({ key, shiftKey, nativeEvent }) => {
            // Enter that only confirms a composed character, as in Japanese input, must not send
            // the half-written prompt.
            if (key === 'Enter' && !shiftKey && !nativeEvent.isComposing) send()
          }}
        />
        <IconButton
          icon={ArrowUp}
          label="Send prompt"
          variant="primary"
          size="round"
          disabled={!isReady || !prompt.trim()}
          onClick={() => send()}
        />
      </div>
    </div>
  )
}
