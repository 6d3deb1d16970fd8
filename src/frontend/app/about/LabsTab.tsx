/*
 * Draws the master switch and one switch for each listed experiment on top of the labs store. A
 * change goes to the store first and is then confirmed by a toast. The footer offers a reset while
 * something is switched on, and a note about storage otherwise.
 */
import { FlaskConical, RotateCcw } from 'lucide-react'
import { showToast } from '@/frontend/shell/toasts'
import { Button } from '@/frontend/ui/Button'
import { SwitchRow } from '@/frontend/ui/SwitchRow'
import { Tag } from '@/frontend/ui/Tag'
import { isLabFeatureEnabled, LAB_EXPERIMENTS, useLabsStore } from './labsStore'

export const LabsTab = ({ onDone }: { onDone: () => void }) => {
  // The whole store is taken, not just the fields used here, because isLabFeatureEnabled reads the
  // master switch and the flags from the same object.
  const labs = useLabsStore()
  const { masterEnabled, flags, setMasterEnabled, setFlag, resetLabs } = labs
  // By default the master switch is off and no flag is true. A flag stored as false doesn't count
  // as a change, but a flag left on under a paused master switch does, so it can still be reset.
  const isChanged = masterEnabled || Object.values(flags).includes(true)
  return (
    <>
      <header>
        <h3 className="flex items-center gap-2 font-semibold text-lg">
          <FlaskConical className="size-4 text-accent" /> Early-Access Labs
        </h3>
        <p className="mt-0.5 text-secondary text-sm">
          100% local experimental features · Zero telemetry. Opt in anytime and turn off with one click.
        </p>
      </header>
      <SwitchRow
        label="Enable Early-Access Labs"
        description="Master switch for local-only preview tools ahead of general release."
        checked={masterEnabled}
        onChange={(enabled) => {
          // This leaves the individual flags as they were, hence "paused" in the message:
          // switching it on again brings the earlier choices back.
          setMasterEnabled(enabled)
          showToast(`Early-Access Labs ${enabled ? 'enabled' : 'paused'}.`)
        }}
        className="rounded-lg border border-hairline bg-subtle"
      />
      <div className="grid gap-1.5">
        {LAB_EXPERIMENTS.map(({ id, title, description, badge, isAvailable }) => (
          <SwitchRow
            key={id}
            label={title}
            tag={
              isAvailable ? (
                <Tag tone={badge === 'Experimental' ? 'amber' : 'sky'}>{badge}</Tag>
              ) : (
                <Tag>Not available yet</Tag>
              )
            }
            description={description}
            disabled={!masterEnabled || !isAvailable}
            checked={isAvailable && isLabFeatureEnabled(labs, id)}
            onChange={(enabled) => {
              // Only the flag of this row is replaced. The row shows as on when its experiment is
              // available, the master switch is on and this flag is true.
              setFlag(id, enabled)
              showToast(`${title} ${enabled ? 'enabled' : 'disabled'}.`)
            }}
            className="rounded-lg border border-line dark:border-hairline"
          />
        ))}
      </div>
      <footer className="mt-auto flex items-center justify-between text-muted text-sm">
        {isChanged ? (
          <Button
            icon={RotateCcw}
            onClick={() => {
              // After the reset nothing is on any more, so the next render replaces this button
              // with the storage note.
              resetLabs()
              showToast('Reset Early-Access Labs preferences.')
            }}
          >
            Reset Defaults
          </Button>
        ) : (
          'Stored locally on this machine · Zero telemetry'
        )}
        <Button variant="primary" onClick={onDone}>
          Done
        </Button>
      </footer>
    </>
  )
}
