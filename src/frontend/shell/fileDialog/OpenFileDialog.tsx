/*
 * Asks for one existing file and answers with its path, or with null when the dialog is left. It
 * creates the folder store that `FolderPane` browses and starts it at the given path or the folder
 * last used. A selected row, a double click and a typed path all lead to the same answer function,
 * which remembers the folder first.
 */
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import type { OpenDialogOptions } from '@/bridge/shell'
import { formatCountOf } from '@/shared/counts'
import { FileDialogFrame } from './FileDialogFrame'
import { FilterSelect } from './FilterSelect'
import { FolderPane } from './FolderPane'
import type { FileSystem } from './fileSystem'
import { createFolderStore } from './folderStore'
import { lastFolder, rememberFolder } from './lastFolders'
import { parentOf } from './paths'

interface OpenFileDialogProps {
  options: OpenDialogOptions
  files: FileSystem
  onAnswer: (path: string | null) => void
}

export const OpenFileDialog = ({ options, files, onAnswer }: OpenFileDialogProps) => {
  const { title, filters = [], defaultPath } = options
  // Made once for each mounted dialog, so renders keep the folder and the selection. The first
  // filter applies from the start.
  const [folder] = useState(() => createFolderStore(files, filters[0]))
  const { path, filter, rows, selected, narrow, goTo } = useStore(folder)
  useEffect(() => {
    // An empty default path counts as none. The title is the key under which the last folder is
    // kept, so dialogs with different titles remember their own.
    folder.getState().begin(defaultPath || lastFolder(title))
  }, [folder, defaultPath, title])

  // Undefined when the selection isn't among the rows, and then Open is disabled.
  const entry = rows.find((row) => row.path === selected)
  // Choosing “/data/shop.db” remembers “/data”. If the file has no folder above, the one on show
  // is remembered.
  const answer = (file: string) => {
    rememberFolder(title, parentOf(file) ?? path)
    onAnswer(file)
  }
  // With a folder selected, Open goes into it and the dialog stays. `FolderPane` calls this too,
  // and it goes by the selection, which the press on the row has already set.
  const submit = () => {
    if (entry?.kind === 'folder') goTo(entry.path)
    else if (entry) answer(entry.path)
  }

  return (
    <FileDialogFrame
      title={title}
      submit={{ label: 'Open', disabled: !entry, run: submit }}
      onClose={() => onAnswer(null)}
      footer={
        <>
          {filters.length > 1 && (
            <FilterSelect filters={filters} value={filter} onChange={(filter) => narrow({ filter })} />
          )}
          {rows.length > 0 && (
            <span className="min-w-0 truncate px-1 text-muted text-sm tabular-nums">
              {formatCountOf(rows.length, 'item')}
            </span>
          )}
        </>
      }
    >
      <FolderPane
        files={files}
        folder={folder}
        filters={filters}
        autoFocus
        onOpen={submit}
        onTypedFile={(found) => {
          // `FolderPane` deals with folders before it asks, so what is no file here doesn't exist.
          // The text is shown in the path field.
          if (found.kind !== 'file') return `There is nothing at “${found.path}”.`
          answer(found.path)
          return null
        }}
      />
    </FileDialogFrame>
  )
}
