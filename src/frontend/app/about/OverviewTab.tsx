/*
 * Shows the product description, the feature tiles, a feedback button and a form for the greeting
 * name. The details handed in by the dialog go into a mail URL, which is built on click and opened
 * through openLink. The form edits a local draft and writes to the user profile store only when
 * submitted.
 */
import { Check, Database, HardDrive, Mail, ShieldCheck, Sparkles, UserRound } from 'lucide-react'
import { type SubmitEvent, useId, useState } from 'react'
import { MAX_USER_DISPLAY_NAME_LENGTH, normalizeUserDisplayName } from '@/frontend/onboarding/displayName'
import { useUserProfileStore } from '@/frontend/onboarding/userProfileStore'
import { showToast } from '@/frontend/shell/toasts'
import { Button } from '@/frontend/ui/Button'
import { IconTile } from '@/frontend/ui/IconTile'
import { TextField } from '@/frontend/ui/TextField'
import { APP_BRANDING } from '@/shared/app/branding'
import { openLink } from './openLink'
import { buildFeedbackMailtoUrl, type SupportDetails } from './supportDetails'

/**
 * The labels also serve as React keys, so no two may be the same.
 */
const FEATURE_HIGHLIGHTS = [
  { icon: HardDrive, label: '100% Local-First' },
  { icon: Database, label: '8 Data Sources' },
  { icon: ShieldCheck, label: 'Zero Ads & Telemetry' },
  { icon: Sparkles, label: 'Schema-Only AI' },
]

const card = 'rounded-lg border border-line dark:border-hairline'

const GreetingNameForm = () => {
  const id = useId()
  const { displayName, setDisplayName } = useUserProfileStore()
  // The draft takes the stored name on mount. A later change in the store doesn't overwrite what
  // is being typed.
  const [entered, setEntered] = useState(displayName)
  // Worked out on each render while the field keeps the raw text, so typing isn't altered under
  // the cursor. Save compares this form with the stored name: input that normalizes to the same
  // name leaves the button disabled.
  const name = normalizeUserDisplayName(entered)
  // Without preventDefault the browser would submit the form itself and reload the page. The
  // normalized name goes to the store and back into the field, so the field shows what was handed
  // over. An empty name is accepted and clears the greeting, which the toast words differently.
  const save = (event: SubmitEvent) => {
    event.preventDefault()
    setDisplayName(name, { allowOverwrite: true })
    setEntered(name)
    showToast(name ? `Greeting name set to "${name}".` : 'Greeting name cleared.', 'success')
  }
  return (
    <form onSubmit={save} className={`${card} grid grid-cols-[1fr_auto] gap-x-2 gap-y-1.5 p-3 pt-2.5`}>
      <label htmlFor={id} className="col-span-2 flex items-center gap-1.5 font-medium text-sm">
        <UserRound className="text-muted" /> Home Greeting Name
      </label>
      <TextField
        id={id}
        value={entered}
        onChange={setEntered}
        maxLength={MAX_USER_DISPLAY_NAME_LENGTH}
        autoComplete="given-name"
        placeholder="Your first name"
      />
      <Button type="submit" icon={Check} disabled={name === displayName}>
        Save
      </Button>
    </form>
  )
}

export const OverviewTab = ({ details }: { details: SupportDetails }) => (
  <>
    <p className="text-secondary">{APP_BRANDING.description}</p>
    <ul className="grid grid-cols-2 gap-1.5">
      {FEATURE_HIGHLIGHTS.map(({ icon, label }) => (
        <li key={label} className={`${card} flex items-center gap-2 p-1.5 font-medium`}>
          <IconTile icon={icon} /> {label}
        </li>
      ))}
    </ul>
    <section className={`${card} bg-subtle p-3 pt-2.5`}>
      <p className="mb-2 text-secondary text-sm">
        <strong className="font-semibold text-strong">
          100% Local & Privacy-First — Schema-Only AI (Zero Customer Data Sent or Stored)
        </strong>
        . Built independently by {APP_BRANDING.publisher.companyName} — 100% local desktop software with zero
        telemetry.
      </p>
      <Button icon={Mail} onClick={() => void openLink(buildFeedbackMailtoUrl(details))}>
        Send Feedback
      </Button>
    </section>
    <GreetingNameForm />
  </>
)
