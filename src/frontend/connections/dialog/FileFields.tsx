import type { FileEngine } from '@/frontend/connections/engineOptions'
import { Callout } from '@/frontend/ui/Callout'
import { useConnectionDialog } from './connectionDialogStore'
import { PathField } from './PathField'

export const FileFields = ({ engine }: { engine: FileEngine }) => {
  const filePath = useConnectionDialog((state) => state.form.filePath)
  const change = useConnectionDialog((state) => state.change)
  const pickFile = useConnectionDialog((state) => state.handlePickFile)
  return (
    <>
      <PathField
        label={`Local File Path (${engine.fileHint})`}
        value={filePath}
        onChange={(path) => change({ filePath: path })}
        onBrowse={pickFile}
        placeholder="/path/to/file"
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
