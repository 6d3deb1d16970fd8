import type { ConnectionProfile } from '@/shared/connections/connectionProfile'

/** For clients that can't do it: another sign-in in its place would be a surprise. */
export const refuseEntraSignIn = (
  { authMode }: Pick<ConnectionProfile, 'authMode'>,
  engine: string,
): void => {
  if (authMode !== 'entra_mfa') return
  throw new Error(
    `${engine} connections can't sign in with Entra ID (MFA) here. Choose "SQL Auth" in the connection's settings.`,
  )
}
