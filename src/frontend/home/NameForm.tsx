/*
 * Edits the display name inside the greeting line: the draft lives in local state, reaches the
 * profile store on submit, and is dropped on Escape or cancel.
 */
import { Check, X } from 'lucide-react'
import { useState } from 'react'
import { MAX_USER_DISPLAY_NAME_LENGTH } from '@/frontend/onboarding/displayName'
import { getTimeOfDayGreeting } from '@/frontend/onboarding/greeting'
import { useUserProfileStore } from '@/frontend/onboarding/userProfileStore'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { TextField } from '@/frontend/ui/TextField'

interface NameFormProps {
  now: Date
  /**
   * Runs after a save and after a cancel alike, so the parent should only close the form here.
   */
  onDone: () => void
}

/**
 * A stable function, so React calls it on mounting and unmounting rather than after each key
 * press, which would select the text again.
 */
const focusWhole = (field: HTMLInputElement | null) => field?.select()

/** The greeting with a field for the name in it. */
export const NameForm = ({ now, onDone }: NameFormProps) => {
  // Copies the stored name once; later changes in the store leave the draft alone.
  const [name, setName] = useState(() => useUserProfileStore.getState().displayName)
  const save = () => {
    useUserProfileStore.getState().setDisplayName(name, { allowOverwrite: true })
    onDone()
  }
  return (
    <form
      className="flex min-h-8 flex-wrap items-center gap-2"
      onSubmit={(event) => {
        event.preventDefault()
        save()
      }}
    >
      <span className="font-[650] text-2xl tracking-[-0.022em]">{getTimeOfDayGreeting(now)},</span>
      <TextField
        ref={focusWhole}
        value={name}
        onChange={setName}
        onKeyDown={(event) => {
          // Other keys pass through untouched, so typing and Enter keep their usual effect.
          if (event.key !== 'Escape') return
          event.preventDefault()
          onDone()
        }}
        aria-label="Your first name"
        placeholder="Your first name"
        maxLength={MAX_USER_DISPLAY_NAME_LENGTH}
        autoComplete="given-name"
        className="w-52"
      />
      <Button type="submit" variant="primary" icon={Check}>
        Save
      </Button>
      <IconButton icon={X} label="Cancel editing name" onClick={onDone} />
    </form>
  )
}
