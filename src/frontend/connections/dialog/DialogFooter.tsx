/*
 * Renders the action row of the connection dialog: test, cancel, save alone, and save with
 * connecting. What it shows follows from the dialog store, where `saving` is 'no', 'only' or
 * 'toConnect' and `testing` is a separate flag. A running save disables the other actions except
 * Cancel, and a thin progress bar accompanies a test or a connect.
 */
import { PlugZap } from 'lucide-react'
import { useHasKeychain } from '@/frontend/state/useHasKeychain'
import { Button } from '@/frontend/ui/Button'
import { ProgressBar } from '@/frontend/ui/ProgressBar'
import { Spinner } from '@/frontend/ui/Spinner'
import { isFileBasedDataSource } from '@/shared/data/dataSourceType'
import { useConnectionDialog } from './connectionDialogStore'
import { AUTOFOCUS, firstFocus } from './firstFocus'

export const DialogFooter = ({ onCancel }: { onCancel: () => void }) => {
  const dialog = useConnectionDialog()
  const { testing, saving, saved } = dialog
  // Save Changes is offered for the 'edited' kind alone. A new connection, even after a failed
  // first connect, is saved here only together with connecting.
  const isEdited = saved.kind === 'edited'
  const hasKeychain = useHasKeychain()
  // Decides only the label of the primary button. File engines are left out because their input
  // carries no password.
  const keepsSecret = hasKeychain && !isEdited && !isFileBasedDataSource(dialog.form.sourceType)
  const connects = saving === 'toConnect'
  return (
    <footer className="relative flex flex-wrap items-center justify-end gap-2 border-line border-t bg-subtle px-5 py-3">
      {(testing || connects) && (
        <ProgressBar
          aria-label={testing ? 'Testing connection' : 'Connecting to database'}
          className="absolute inset-x-0 -top-px h-0.5 rounded-none"
        />
      )}
      <Button
        icon={PlugZap}
        busy={testing}
        disabled={saving !== 'no'}
        onClick={dialog.handleTest}
        className="mr-auto"
      >
        {testing ? 'Testing…' : 'Test Connection'}
      </Button>
      <Button onClick={onCancel}>Cancel</Button>
      {isEdited && (
        <Button
          icon={saving === 'only' ? Spinner : undefined}
          busy={saving === 'only'}
          disabled={connects}
          onClick={dialog.handleSaveOnly}
        >
          {saving === 'only' ? 'Saving…' : 'Save Changes'}
        </Button>
      )}
      <Button
        variant="primary"
        icon={connects ? Spinner : undefined}
        busy={connects}
        disabled={saving === 'only'}
        onClick={dialog.handleSaveAndConnect}
        {...(firstFocus(dialog) === 'connect' && AUTOFOCUS)}
      >
        {connects ? 'Connecting…' : keepsSecret ? 'Save to Keychain & Connect' : 'Save & Connect'}
      </Button>
    </footer>
  )
}
