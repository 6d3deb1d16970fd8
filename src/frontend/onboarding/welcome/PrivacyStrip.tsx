/*
 * Shows the privacy notes of the welcome in a strip, with a paragraph on the AI that can be
 * unfolded. Which note on passwords appears depends on whether there is a system keychain. Whether
 * the paragraph is open is known to this component alone, so the strip starts folded each time it
 * is mounted.
 */
import { HardDrive, Lock, Shield, ShieldCheck } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useHasKeychain } from '@/frontend/state/useHasKeychain'
import { Button } from '@/frontend/ui/Button'
import { bringIntoView } from '@/frontend/ui/bringIntoView'
import type { Icon } from '@/frontend/ui/icon'

/**
 * The prop is renamed to begin with a capital, because JSX takes a lower-case tag for an HTML
 * element. The title may be a node, so that a note can colour part of it, as the one on the AI
 * does.
 */
const Note = ({ icon: Icon, title, children }: { icon: Icon; title: ReactNode; children: ReactNode }) => (
  <li className="flex gap-2">
    <Icon className="mt-px text-muted" />
    <span className="grid">
      <span className="font-medium text-sm">{title}</span>
      <span className="text-balance text-secondary text-xs">{children}</span>
    </span>
  </li>
)

export const PrivacyStrip = () => {
  // Chooses between two statements about passwords, so the strip does not speak of a keychain on a
  // system that has none. A change in how passwords are kept must be matched in both texts.
  const hasKeychain = useHasKeychain()
  // Drives the paragraph, the button text and aria-expanded together. The paragraph is mounted
  // anew at each opening, which is when React hands its element to bringIntoView.
  const [showAiDetails, setShowAiDetails] = useState(false)
  return (
    <section className="rounded-xl border border-line bg-subtle px-3 pt-1.5 pb-2.5">
      <div className="flex items-center gap-2">
        <ShieldCheck className="text-mint-fg" />
        <h3 className="flex-1 font-semibold text-sm">
          100% Local & Privacy-First — Your Data Never Leaves This Computer
        </h3>
        <Button
          size="small"
          variant="muted"
          className="-mr-1.5"
          aria-expanded={showAiDetails}
          onClick={() => setShowAiDetails(!showAiDetails)}
        >
          {showAiDetails ? 'Hide details' : 'How Schema-Only AI works →'}
        </Button>
      </div>
      <ul className="mt-1 flex justify-between gap-3">
        <Note icon={HardDrive} title="100% Local Desktop App">
          Zero cloud sync, telemetry, or servers.
        </Note>
        {hasKeychain ? (
          <Note icon={Lock} title="OS Keychain Security">
            Encrypted with a key from your system's keychain.
          </Note>
        ) : (
          <Note icon={Lock} title="Passwords Never Stored">
            Without a system keychain they last until the program ends.
          </Note>
        )}
        <Note
          icon={Shield}
          title={
            <>
              Schema-Only AI <span className="text-mint-fg">(Zero Data Sent)</span>
            </>
          }
        >
          Table & column names only · <strong className="font-semibold">0 bytes stored</strong>.
        </Note>
      </ul>
      {showAiDetails && (
        <p
          ref={bringIntoView}
          className="mt-2.5 scroll-mb-6 rounded-lg border border-line bg-surface px-2.5 py-2 text-secondary text-sm"
        >
          <strong className="font-semibold text-strong">Architecturally enforced:</strong> The AI module never
          imports database drivers or reads query results. You can inspect the exact schema-only DDL payload (
          <code className="font-mono text-xs">containsRowData: false</code>) inside Query Assistant before
          sending any prompt, or run 100% offline with Local Ollama.
        </p>
      )}
    </section>
  )
}
