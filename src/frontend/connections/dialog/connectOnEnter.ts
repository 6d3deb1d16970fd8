import type { KeyboardEvent } from 'react'
import { useConnectionDialog } from './connectionDialogStore'

/** For the fields that are filled in last. */
export const connectOnEnter = (event: KeyboardEvent): void => {
  if (event.key !== 'Enter') return
  event.preventDefault()
  const { saving, testing, handleSaveAndConnect } = useConnectionDialog.getState()
  if (saving === 'no' && !testing) void handleSaveAndConnect()
}
