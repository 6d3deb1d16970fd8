import { UserRound, X } from 'lucide-react'
import { useId, useState } from 'react'
import { BrandMark } from '@/frontend/appearance/BrandMark'
import { changeRole } from '@/frontend/roles/changeRole'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { IconButton } from '@/frontend/ui/IconButton'
import { IconTile } from '@/frontend/ui/IconTile'
import { ModalSurface } from '@/frontend/ui/overlay/ModalSurface'
import { TextField } from '@/frontend/ui/TextField'
import { APP_BRANDING } from '@/shared/app/branding'
import { MAX_USER_DISPLAY_NAME_LENGTH, normalizeUserDisplayName } from './displayName'
import { formatGreetingHeading } from './greeting'
import { useOnboardingStore } from './onboardingStore'
import { useUserProfileStore } from './userProfileStore'
import { PrivacyStrip } from './welcome/PrivacyStrip'
import { LaunchStep, RoleStep } from './welcome/WelcomeSteps'

const { productName, tagline, editionLabel, version } = APP_BRANDING

const NameStrip = ({ name, onChange }: { name: string; onChange: (name: string) => void }) => {
  const id = useId()
  return (
    <div className="flex items-center gap-2.5 rounded-xl border border-line bg-subtle px-3 py-1.5">
      <IconTile icon={UserRound} />
      <div className="min-w-0 flex-1">
        <label htmlFor={id} className="font-semibold">
          What should we call you?
        </label>
        <p id={`${id}-hint`} className="truncate text-secondary text-sm">
          {normalizeUserDisplayName(name)
            ? `Home greeting preview: “${formatGreetingHeading(name)}”`
            : 'Optional · personalizes your Home greeting (stored locally)'}
        </p>
      </div>
      <TextField
        id={id}
        aria-describedby={`${id}-hint`}
        value={name}
        onChange={onChange}
        maxLength={MAX_USER_DISPLAY_NAME_LENGTH}
        autoComplete="given-name"
        placeholder="Your first name"
        className="w-60"
      />
    </div>
  )
}

/** Has no cancel: every way out applies what is chosen. */
export const FirstRunWelcomeModal = () => {
  const id = useId()
  const [{ role, picks }, setChoice] = useState({ role: useRoleStore.getState().role, picks: 0 })
  const [nameDraft, setNameDraft] = useState(useUserProfileStore.getState().displayName)

  const handleStart = () => {
    changeRole(role)
    useUserProfileStore.getState().setDisplayName(nameDraft)
    useOnboardingStore.getState().completeWelcome()
  }
  const handleTryZozorUd = () => {
    handleStart()
    void useWorkbenchStore.getState().openSampleZozorUd()
  }

  return (
    <ModalSurface
      id={id}
      description={tagline}
      staysOnBackdrop
      onClose={handleStart}
      className="m-auto max-h-[92%] w-215 max-w-[calc(100%-48px)] rounded-2xl starting:open:scale-98"
    >
      <header tabIndex={-1} data-autofocus className="flex items-center gap-3 py-3 pr-3 pl-5 outline-none">
        <span className="grid size-10 place-items-center rounded-xl border border-line bg-subtle">
          <BrandMark size={28} />
        </span>
        <div className="min-w-0 flex-1">
          <h2 id={`${id}-title`} className="truncate font-semibold text-xl tracking-tight">
            Welcome to {productName}
          </h2>
          <p id={`${id}-description`} className="truncate text-secondary text-sm">
            {tagline}
          </p>
        </div>
        <IconButton icon={X} label="Close welcome dialog" className="self-start" onClick={handleStart} />
      </header>
      <div className="grid min-h-0 gap-4 overflow-y-auto px-5 pb-4 [@media(height<760px)]:gap-2.5 [@media(height<760px)]:pb-2.5">
        <NameStrip name={nameDraft} onChange={setNameDraft} />
        <RoleStep
          role={role}
          picks={picks}
          onPick={(role) => setChoice({ role, picks: picks + 1 })}
          onStart={handleStart}
        />
        <LaunchStep role={role} picks={picks} onStart={handleStart} onTrySample={handleTryZozorUd} />
        <PrivacyStrip />
      </div>
      <footer className="flex items-center gap-2 border-line border-t bg-subtle px-5 py-2 text-muted text-xs">
        <span className="size-1.5 rounded-full bg-mint-fg" />
        {editionLabel}
        <span className="ml-auto font-mono">
          {productName} · v{version}
        </span>
      </footer>
    </ModalSurface>
  )
}
