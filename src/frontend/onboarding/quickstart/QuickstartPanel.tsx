/*
 * Shows the checklist of quickstart steps with its progress and a button for each step still to
 * do. The caller passes the finished steps; from them the panel derives the step to highlight, the
 * count and the look of each row, so it holds no progress itself. Pressing a button marks the step
 * busy and hands it to handleLaunchStep, which records a success in the onboarding store.
 * Minimizing is left to the caller, while the close button dismisses the checklist in that store.
 */
import { ArrowRight, Check, Minus, Sparkles, X } from 'lucide-react'
import { useRef, useState } from 'react'
import { useOnboardingStore } from '@/frontend/onboarding/onboardingStore'
import { StepBadge } from '@/frontend/onboarding/StepBadge'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { surface } from '@/frontend/ui/overlay/surface'
import { ProgressBar } from '@/frontend/ui/ProgressBar'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { handleLaunchStep, QUICKSTART_STEPS, type QuickstartStep } from './quickstartSteps'

export const ALL_DONE = "All 4 explored — you're ready to roll!"

const rowLooks = {
  next: 'border-accent ring-2 ring-accent/15',
  waiting: 'border-line dark:border-hairline',
  done: 'border-transparent bg-subtle text-secondary',
}

interface QuickstartPanelProps {
  /**
   * Compared by identity with the entries of QUICKSTART_STEPS, so it must hold those very objects
   * and not copies.
   */
  done: readonly QuickstartStep[]
  onMinimize: () => void
}

export const QuickstartPanel = ({ done, onMinimize }: QuickstartPanelProps) => {
  const panel = useRef<HTMLElement>(null)
  // A list and not a single step, because a second button can be pressed while the first launch is
  // still running.
  const [busySteps, setBusySteps] = useState<readonly QuickstartStep[]>([])
  // The first step in list order that is not done, even if a later one is. Undefined once all are
  // done, which gives the tag and the bar their finished colour and shows the message.
  const next = QUICKSTART_STEPS.find((step) => !done.includes(step))
  const launch = async (step: QuickstartStep) => {
    // The button goes when its step is done.
    panel.current?.focus()
    // Launches can overlap, so both updates start from the latest list; a list captured at the
    // press could drop the mark of another step.
    setBusySteps((steps) => [...steps, step])
    // The mark goes also when the launch rejects, so the button does not stay busy.
    await handleLaunchStep(step).finally(() =>
      setBusySteps((steps) => steps.filter((other) => other !== step)),
    )
  }
  return (
    <section
      ref={panel}
      role="dialog"
      aria-label="Quickstart Guide"
      tabIndex={-1}
      className={cx(
        surface,
        'grid w-85 grid-cols-1 gap-2 rounded-2xl p-2 transition-[opacity,translate] starting:translate-y-1 starting:opacity-0',
      )}
    >
      <header className="flex items-center gap-2 pl-1.5">
        <Sparkles className="text-warm" />
        <h2 className="font-semibold">Quickstart Guide</h2>
        <Tag tone={next ? 'sky' : 'mint'} writing="words">
          {done.length}/{QUICKSTART_STEPS.length}
        </Tag>
        <span className="ml-auto flex">
          <IconButton icon={Minus} size="small" label="Minimize Quickstart Guide" onClick={onMinimize} />
          <IconButton
            icon={X}
            size="small"
            label="Dismiss Quickstart Guide"
            onClick={useOnboardingStore.getState().dismissChecklist}
          />
        </span>
      </header>
      <ProgressBar
        aria-label="Steps done"
        value={done.length / QUICKSTART_STEPS.length}
        className={cx('mx-1.5 *:duration-300', !next && '*:bg-mint-fg')}
      />
      {!next && (
        <Callout kind="success" icon={Check}>
          {ALL_DONE}
        </Callout>
      )}
      <ol className="mt-0.5 grid grid-cols-1 gap-1.5">
        {QUICKSTART_STEPS.map((step, at) => {
          // With steps 1 and 3 done, the rows read done, next, done, waiting.
          const state = done.includes(step) ? 'done' : step === next ? 'next' : 'waiting'
          return (
            <li
              key={step.id}
              aria-label={step.title}
              className={cx(
                'grid grid-cols-[auto_1fr_auto] items-center gap-x-2 rounded-lg border py-1.5 pr-1.5 pl-2',
                rowLooks[state],
              )}
            >
              <StepBadge number={at + 1} state={state} className="row-span-2" />
              <Truncate className="font-medium leading-6">{step.title}</Truncate>
              {state !== 'done' && (
                <Button
                  size="small"
                  variant={state === 'next' ? 'primary' : 'standard'}
                  busy={busySteps.includes(step)}
                  onClick={() => void launch(step)}
                >
                  {step.ctaLabel} <ArrowRight className="inline size-3 align-[-2px]" />
                </Button>
              )}
              <Truncate className="col-span-2 col-start-2 text-muted text-xs">{step.subtitle}</Truncate>
            </li>
          )
        })}
      </ol>
    </section>
  )
}
