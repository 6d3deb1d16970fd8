/*
 * Chooses between signing in and trying again for a source whose data can't be read. Signing in is
 * offered only if the profile needs server credentials and the error doesn't mean that no answer
 * came, as new credentials wouldn't help there.
 */
import { KeyRound, RefreshCw } from 'lucide-react'
import { Button } from '@/frontend/ui/Button'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { isNoAnswer } from '@/shared/connections/noAnswer'
import { requiresServerCredentials } from '@/shared/connections/requiresServerCredentials'

interface ReconnectButtonProps {
  profile: ConnectionProfile
  /** Why its data can't be read. */
  error: string
  onSignIn: () => void
  onRetry: () => void
}

/** The way on from a source that is out of reach. */
export const ReconnectButton = ({ profile, error, onSignIn, onRetry }: ReconnectButtonProps) =>
  requiresServerCredentials(profile) && !isNoAnswer(error) ? (
    <Button size="small" icon={KeyRound} aria-label={`Sign In to ${profile.name}`} onClick={onSignIn}>
      Sign In
    </Button>
  ) : (
    <Button size="small" icon={RefreshCw} aria-label={`Retry ${profile.name}`} onClick={onRetry}>
      Retry
    </Button>
  )
