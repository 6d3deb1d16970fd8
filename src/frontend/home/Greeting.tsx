/*
 * Greets the user and lets the name be changed in place. `Greeting` shows either the heading or
 * `NameForm`, depending on a local flag. The form works on a draft and writes it to the profile
 * store only on saving; closing it by any route clears the flag. The heading then reads the new
 * name through its subscription to that store, so no value needs to be handed back.
 */
import { Check, Pencil, User, X } from 'lucide-react'
import { useState } from 'react'
import { MAX_USER_DISPLAY_NAME_LENGTH } from '@/frontend/onboarding/displayName'
import { formatGreetingHeading, getTimeOfDayGreeting } from '@/frontend/onboarding/greeting'
import { useUserProfileStore } from '@/frontend/onboarding/userProfileStore'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { TextField } from '@/frontend/ui/TextField'

interface NameFormProps {
  now: Date
  /**
   * Called after saving as well as on cancelling; it says only that the form can go, not whether
   * the name changed.
   */
  onDone: () => void
}

/**
 * Kept outside the component so that its identity is stable. React calls a new ref function again
 * after each render, which would select the whole text at every key press, and the next letter
 * would replace it. The argument is null when the field is removed.
 */
const focusWhole = (field: HTMLInputElement | null) => field?.select()

/** The greeting with a field for the name in it. */
const NameForm = ({ now, onDone }: NameFormProps) => {
  // A draft that starts from the stored name. It is read once without subscribing, so a change in
  // the store cannot overwrite what is being typed.
  const [name, setName] = useState(() => useUserProfileStore.getState().displayName)
  const save = () => {
    // Passes `allowOverwrite` because this form also serves to change a name that is already set.
    useUserProfileStore.getState().setDisplayName(name, { allowOverwrite: true })
    onDone()
  }
  return (
    <form
      className="flex min-h-8 flex-wrap items-center gap-2"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page. Handling
        // `submit` lets Enter in the field save just as the button does.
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
          // Escape leaves without saving: the draft is lost with the form, and the store keeps the
          // old name.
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

/** By the time of day, and by name if the user has told one. */
export const Greeting = ({ now }: { now: Date }) => {
  // Called without a selector, so any change in the profile store renders the greeting again.
  const { displayName, namePromptDismissed, dismissNamePrompt } = useUserProfileStore()
  const [isEditing, setIsEditing] = useState(false)
  // Stands after the hooks, whose number must be the same in each render. The form is mounted anew
  // for each edit, so its draft starts from the current name.
  if (isEditing) return <NameForm now={now} onDone={() => setIsEditing(false)} />

  const edit = () => setIsEditing(true)
  // The question appears only while there is no name and it has not been dismissed. Otherwise the
  // pencil takes its place, hidden by opacity rather than removed, so that the keyboard can still
  // reach it and focus makes it visible.
  const asksName = !displayName && !namePromptDismissed
  return (
    <div className={cx('group flex min-h-8 items-center gap-x-3 gap-y-1', asksName && 'flex-wrap')}>
      <h1 className="wrap-anywhere font-[650] text-2xl tracking-[-0.022em]">
        {formatGreetingHeading(displayName, now)}
      </h1>
      {asksName ? (
        <span className="flex h-7 items-center whitespace-nowrap rounded-full border border-hairline bg-surface pr-0.5 text-secondary text-sm">
          <button
            type="button"
            onClick={edit}
            className="flex h-full items-center gap-1.5 rounded-full pr-1 pl-2.5 transition-colors hover:text-strong"
          >
            <User />
            What's your name?
          </button>
          <IconButton
            icon={X}
            label="Dismiss name prompt"
            tooltip="Dismiss"
            size="round"
            onClick={dismissNamePrompt}
          />
        </span>
      ) : (
        <IconButton
          icon={Pencil}
          label={displayName ? 'Change the name you are greeted with' : 'Personalize greeting with your name'}
          tooltip={displayName ? 'Change your name' : 'Add your name to the greeting'}
          size="small"
          className="-ml-1.5 opacity-0 focus-visible:opacity-100 group-hover:opacity-100"
          onClick={edit}
        />
      )}
    </div>
  )
}
