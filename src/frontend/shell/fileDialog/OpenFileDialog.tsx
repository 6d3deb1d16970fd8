import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import type { OpenDialogOptions } from '@/bridge/shell'
import { FileDialogFrame } from './FileDialogFrame'
import { FilterSelect } from './FilterSelect'
import { FolderPane } from './FolderPane'
import { countText } from './fileFacts'
import type { FileSystem } from './fileSystem'
import { createFolderStore } from './folderStore'
import { lastFolder, rememberFolder } from './lastFolders'
import { parentOf } from './paths'

interface OpenFileDialogProps {
  options: OpenDialogOptions
  files: FileSystem
  onAnswer: (paths: string[] | null) => void
}

export const OpenFileDialog = ({ options, files, onAnswer }: OpenFileDialogProps) => {
  const { title, filters = [], defaultPath, multiple = false } = options
  const [folder] = useState(() => createFolderStore(files, { filter: filters[0], multiple }))
  const { path, filter, rows, selection, narrow, goTo } = useStore(folder)
  useEffect(() => {
    folder.getState().begin(defaultPath || lastFolder(title))
  }, [folder, defaultPath, title])

  const selected = rows.filter((row) => selection.paths.has(row.path))
  const [first] = selected
  const answer = (paths: string[]) => {
    rememberFolder(title, parentOf(paths[0] ?? '') ?? path)
    onAnswer(paths)
  }
  const submit = () => {
    if (first?.kind === 'folder') goTo(first.path)
    else if (first) answer(selected.map((row) => row.path))
  }

  return (
    <FileDialogFrame
      title={title}
      submit={{ label: 'Open', disabled: !first, run: submit }}
      onClose={() => onAnswer(null)}
      footer={
        <>
          {filters.length > 1 && (
            <FilterSelect filters={filters} value={filter} onChange={(filter) => narrow({ filter })} />
          )}
          {rows.length > 0 && (
            <span className="min-w-0 truncate px-1 text-muted text-sm tabular-nums">
              {countText(rows.length, selected.length)}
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
          if (found.kind !== 'file') return `There is nothing at “${found.path}”.`
          answer([found.path])
          return null
        }}
      />
    </FileDialogFrame>
  )
}
