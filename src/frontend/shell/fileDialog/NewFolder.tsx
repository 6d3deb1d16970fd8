/*
 * Offers a button with a small form that makes a folder inside the current one. The name is
 * checked on each render, and only one without a problem is sent to the file system. On success
 * the popover closes and the caller gets the new path; on failure the form stays open with the
 * message.
 */
import { FolderPlus } from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Field } from '@/frontend/ui/Field'
import { IconButton } from '@/frontend/ui/IconButton'
import { Popover } from '@/frontend/ui/overlay/Popover'
import { TextField } from '@/frontend/ui/TextField'
import { extractErrorMessage } from '@/shared/errorMessage'
import { nameProblem } from './fileName'
import type { FileSystem } from './fileSystem'
import { isWindowsPath, joinPath } from './paths'

interface NewFolderProps {
  files: FileSystem
  /** Where it is made. */
  path: string
  /**
   * Receives the full path of the folder, not just its name.
   */
  onCreated: (path: string) => void
}

const NewFolderForm = ({ files, path, onCreated }: NewFolderProps) => {
  const [name, setName] = useState('New Folder')
  // What the file system said to the last attempt. Kept apart from `problem`, which follows from
  // the name alone and is shown first.
  const [refusal, setRefusal] = useState<string | null>(null)
  // The kind of path decides which rules apply to the name.
  const problem = nameProblem(name, isWindowsPath(path))
  const create = async () => {
    if (problem) return
    // Spaces around the name are dropped: “ Reports ” is made as “Reports”.
    const created = joinPath(path, name.trim())
    try {
      await files.createFolder(created)
      // Reached only when the folder has been made, as a rejection skips to the catch.
      onCreated(created)
    } catch (error) {
      setRefusal(extractErrorMessage(error))
    }
  }
  return (
    <form
      className="flex flex-col gap-3"
      onSubmit={(event) => {
        // Otherwise the browser would submit the form itself and load the page anew.
        event.preventDefault()
        create()
      }}
    >
      <Field label="Name of the new folder" error={problem ?? refusal}>
        <TextField
          value={name}
          onChange={(text) => {
            setName(text)
            // The refusal was about the old name, so it goes with the first change.
            setRefusal(null)
          }}
        />
      </Field>
      <Button type="submit" variant="primary" className="self-end" disabled={problem !== null}>
        Create
      </Button>
    </form>
  )
}

export const NewFolder = ({ onCreated, ...where }: NewFolderProps) => (
  <Popover
    label="New Folder"
    align="end"
    className="w-72 p-3"
    trigger={<IconButton icon={FolderPlus} label="New Folder" />}
  >
    {(close) => (
      <NewFolderForm
        {...where}
        onCreated={(created) => {
          // The popover is told to close before the caller hears of the folder.
          close()
          onCreated(created)
        }}
      />
    )}
  </Popover>
)
