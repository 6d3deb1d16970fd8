import { isFileBasedDataSource } from '@/shared/data/dataSourceType'
import type { useConnectionDialog } from './connectionDialogStore'

export const AUTOFOCUS = { 'data-autofocus': '' }

type Dialog = Pick<ReturnType<typeof useConnectionDialog.getState>, 'asksCredentials' | 'saved'>

/** Where the dialog begins: a sign-in at what is missing. */
export const firstFocus = ({
  asksCredentials,
  saved,
}: Dialog): 'name' | 'username' | 'password' | 'connect' => {
  if (!asksCredentials || saved.kind !== 'edited' || isFileBasedDataSource(saved.profile.type)) return 'name'
  const { authMode, username } = saved.profile
  if (authMode === 'entra_mfa') return 'connect'
  return username?.trim() ? 'password' : 'username'
}
