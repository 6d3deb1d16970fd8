/*
 * Shows the path field of a file-based engine, bound to `form.filePath`, and a note when the
 * engine is Access. Typing goes through `change`, browsing through the store's `handlePickFile`.
 */
import type { FileEngine } from '@/frontend/connections/engineOptions'
import { Callout } from '@/frontend/ui/Callout'
import { useConnectionDialog } from './connectionDialogStore'
import { firstFocus } from './firstFocus'
import { PathField } from './PathField'

export const FileFields = ({ engine }: { engine: FileEngine }) => {
  // The whole state is taken because `firstFocus` needs it to name the field that gets the focus.
  const dialog = useConnectionDialog()
  return (
    <>
      <PathField
        label={`Local File Path (${engine.fileHint})`}
        value={dialog.form.filePath}
        onChange={(filePath) => dialog.change({ filePath })}
        onBrowse={dialog.handlePickFile}
        placeholder="/path/to/file"
        begins={firstFocus(dialog) === 'filePath'}
      />
      {engine.type === 'access' && (
        <Callout kind="info">
          MS Access databases (<code>.accdb</code> / <code>.mdb</code>) open in cross-platform Read-Only mode
          via native reader.
        </Callout>
      )}
    </>
  )
}
