/*
 * Draws the two steps of the welcome: choosing a role, and starting with it or with the sample.
 * Both are controlled from outside: the caller owns the role and the count of picks, and passes
 * the actions. While the count is 0 the role is just a preselection, so step 1 is next and step 2
 * waits; from the first pick on, step 1 is done and step 2 is highlighted. The texts are looked up
 * by role in WELCOME_ROLE_COPY and ROLE_PRESETS, so a new role needs an entry in both.
 */
import { ArrowRight, Check, Database } from 'lucide-react'
import { StepBadge } from '@/frontend/onboarding/StepBadge'
import { RoleCards } from '@/frontend/roles/RoleCards'
import { RolePortraitSvg } from '@/frontend/roles/RolePortrait'
import { CheckBadge } from '@/frontend/ui/CheckBadge'
import { cx } from '@/frontend/ui/cx'
import { Tag } from '@/frontend/ui/Tag'
import { ROLE_PRESETS, type WorkspaceRolePreset } from '@/shared/roles/rolePresets'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'
import { WELCOME_ROLE_COPY } from './welcomeRoleCopy'
import './welcome.css'

interface StepProps {
  /**
   * Given even before the first pick, so the cards and the texts of step 2 have a role to show.
   */
  role: WorkspaceRole
  /** How often a card was picked. Each pick plays the motion anew. */
  picks: number
  /**
   * Called by the start button of step 2, and in step 1 through onEnter of the cards.
   */
  onStart: () => void
}

const heading = 'mb-2 flex items-center gap-2 font-semibold'

/**
 * The contents of one card, which RoleCards asks for through its child function. The check mark is
 * placed absolutely, so the text does not shift when the choice moves to another card.
 */
const RoleCard = ({ preset, isSelected }: { preset: WorkspaceRolePreset; isSelected: boolean }) => {
  const { cue, postureLabel, postureTone, description } = WELCOME_ROLE_COPY[preset.id]
  return (
    <>
      <span className="flex items-center gap-2.5">
        <RolePortraitSvg role={preset.id} selected={isSelected} className="size-14 shrink-0" />
        <span className="grid min-w-0 justify-items-start">
          <Tag tone={postureTone} writing="words">
            {postureLabel}
          </Tag>
          <span className={cx('mt-0.5 font-semibold', isSelected && 'text-accent')}>{preset.label}</span>
          <span className="text-secondary text-sm">{cue}</span>
        </span>
      </span>
      <span className="mt-2 block border-hairline/70 border-t pt-2 text-secondary text-sm">
        {description}
      </span>
      {isSelected && <CheckBadge className="absolute top-2 right-2" />}
    </>
  )
}

/**
 * The badge stays done when another role is chosen later, since it asks only whether there was a
 * pick at all.
 */
export const RoleStep = ({
  role,
  picks,
  onPick,
  onStart,
}: StepProps & { onPick: (role: WorkspaceRole) => void }) => (
  <section>
    <h3 className={heading}>
      <StepBadge number={1} state={picks ? 'done' : 'next'} className={cx(picks > 0 && 'welcome-pop')} />
      <span>
        Choose how you work <span className="font-normal text-muted">· Switch anytime</span>
      </span>
    </h3>
    <RoleCards
      aria-label="Choose your workspace role"
      selected={role}
      onPick={onPick}
      onEnter={onStart}
      className="grid grid-cols-3 gap-2.5"
    >
      {(preset, isSelected) => <RoleCard preset={preset} isSelected={isSelected} />}
    </RoleCards>
  </section>
)

/**
 * What the two buttons of step 2 share; each adds its own colours.
 */
const way = 'grid justify-items-start rounded-lg border px-3 py-1.5 text-left transition-colors'

/**
 * The block keyed by picks is rebuilt at each pick, which restarts its CSS animations: from pick 1
 * to pick 2 the classes stay the same, and without the key nothing would move. The rebuild also
 * replaces both buttons, so no state should be kept inside that block. The live region stands
 * outside it, because screen readers announce changes in an element that stays in the page.
 */
export const LaunchStep = ({
  role,
  picks,
  onStart,
  onTrySample,
}: StepProps & { onTrySample: () => void }) => {
  const title = ROLE_PRESETS[role].label
  const { step2Summary } = WELCOME_ROLE_COPY[role]
  const nextStep = `Next step — launch your ${title} workspace`
  // Changes the look alone: both buttons work before the first pick too, and the first then starts
  // with the preselected role.
  const hasPickedRole = picks > 0
  return (
    <section>
      <p aria-live="polite" className="sr-only">
        {nextStep}. {step2Summary}
      </p>
      <div key={picks}>
        <div className={heading}>
          <StepBadge
            number={2}
            state={hasPickedRole ? 'next' : 'waiting'}
            className={cx(hasPickedRole && 'welcome-pop')}
          />
          <h3 className="flex-1">{nextStep}</h3>
          {hasPickedRole ? (
            <Tag tone="mint" writing="words" icon={Check}>
              {title} ready
            </Tag>
          ) : (
            <Tag tone="sky" writing="words">
              Choose how to start ↓
            </Tag>
          )}
        </div>
        <div
          className={cx(
            'rounded-xl border p-2.5',
            hasPickedRole ? 'welcome-spotlight border-accent ring-2 ring-accent/15' : 'border-accent/25',
          )}
        >
          <p className="mb-2 px-0.5 text-secondary text-sm">{step2Summary}</p>
          <div className="grid grid-cols-2 gap-2.5">
            <button
              type="button"
              data-start
              onClick={onStart}
              className={cx(
                way,
                'border-transparent bg-accent text-accent-fg hover:bg-accent-hover active:bg-accent-press',
              )}
            >
              <span className="flex items-center gap-1.5 font-semibold">
                Start as {title} <ArrowRight />
              </span>
              <span className="text-sm opacity-85">Go to Home & connect your database</span>
            </button>
            <button
              type="button"
              onClick={onTrySample}
              className={cx(way, 'border-hairline bg-surface hover:bg-surface-hover active:bg-surface-press')}
            >
              <span className="flex items-center gap-1.5 font-semibold">
                <Database className="text-accent" /> Try ZozorUD Playground
              </span>
              <span className="text-secondary text-sm">
                Instant demo · 4 Tables · Dashboard · Forecast Worksheet
              </span>
            </button>
          </div>
        </div>
      </div>
    </section>
  )
}
