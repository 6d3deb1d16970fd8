import { FolderOpen } from 'lucide-react'
import type { FileEngine } from '@/frontend/connections/engineOptions'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { Field } from '@/frontend/ui/Field'
import { TextField } from '@/frontend/ui/TextField'
import { useConnectionDialog } from './connectionDialogStore'

export const FileFields = ({ engine }: { engine: FileEngine }) => {
  const filePath = useConnectionDialog((state) => state.form.filePath)
  const change = useConnectionDialog((state) => state.change)
  const pickFile = useConnectionDialog((state) => state.handlePickFile)
  return (
    <>
      <div className="flex items-end gap-2">
        <Field label={`Local File Path (${engine.fileHint})`} className="min-w-0 flex-1">
          <TextField
            value={filePath}
            onChange={(path) => change({ filePath: path })}
            placeholder="/path/to/file"
            className="font-mono text-sm"
          />
        </Field>
        <Button icon={FolderOpen} onClick={pickFile}>
          Browse…
        </Button>
      </div>
      {engine.type === 'access' && (
        <Callout kind="info">
          MS Access databases (<code>.accdb</code> / <code>.mdb</code>) open in cross-platform Read-Only mode
          via native reader.
        </Callout>
      )}
    </>
  )
}
