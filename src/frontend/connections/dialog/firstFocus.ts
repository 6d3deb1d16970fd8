/*
 * Picks the control that gets the focus when the connection dialog opens.
 */
import { isFileBasedDataSource } from '@/shared/data/dataSourceType'
import type { useConnectionDialog } from './connectionDialogStore'

export const AUTOFOCUS = { 'data-autofocus': '' }

type Dialog = Pick<ReturnType<typeof useConnectionDialog.getState>, 'asksCredentials' | 'saved' | 'form'>

type Start = 'name' | 'filePath' | 'username' | 'password' | 'connect'

/** Where the dialog begins: at what is missing. */
export const firstFocus = ({ asksCredentials, saved, form }: Dialog): Start => {
  // A file gives the connection its name, too.
  if (isFileBasedDataSource(form.sourceType) && !form.filePath) return 'filePath'
  if (!asksCredentials || saved.kind !== 'edited' || isFileBasedDataSource(saved.profile.type)) return 'name'
  // Reads the saved profile, not the form, so a name being typed doesn't count. A saved user 'sa'
  // leads to 'password', a blank one to 'username'.
  const { authMode, username } = saved.profile
  if (authMode === 'entra_mfa') return 'connect'
  return username?.trim() ? 'password' : 'username'
}
