/*
 * Asks where a new file goes and hands one path to `onAnswer`, or null when the dialog is closed.
 * The folder lives in a store made once per dialog, while the typed name and the last refusal are
 * kept here. A plain name goes straight to `save`. A typed path goes through `saveAtPath`, which
 * either moves to a folder or passes the last part on to `save`. Both ask the disk first, because
 * the listing on the screen may be out of date.
 */
import { useEffect, useRef, useState } from 'react'
import { useStore } from 'zustand'
import type { SaveDialogOptions } from '@/bridge/shell'
import { Field } from '@/frontend/ui/Field'
import { confirm } from '@/frontend/ui/overlay/confirm'
import { TextField } from '@/frontend/ui/TextField'
import { extractErrorMessage } from '@/shared/errorMessage'
import { FileDialogFrame } from './FileDialogFrame'
import { FilterSelect } from './FilterSelect'
import { FolderPane } from './FolderPane'
import { forFilter, nameProblem, stemLength, withExtension } from './fileName'
import type { FileSystem } from './fileSystem'
import { createFolderStore } from './folderStore'
import { lastFolder, rememberFolder } from './lastFolders'
import { NewFolder } from './NewFolder'
import { beginsPath, isWindowsPath, joinPath, nameOf, parentOf } from './paths'
import { splitProposal } from './startFolder'

interface SaveFileDialogProps {
  options: SaveDialogOptions
  files: FileSystem
  onAnswer: (path: string | null) => void
}

export const SaveFileDialog = ({ options, files, onAnswer }: SaveFileDialogProps) => {
  const { title, filters = [], defaultPath } = options
  // Kept in state so that it stays the same object: the effects below depend on it, and running
  // again they would reset the folder and the selection.
  const [proposal] = useState(() => splitProposal(defaultPath))
  const [name, setName] = useState(proposal.name)
  const [refusal, setRefusal] = useState<string | null>(null)
  const [folder] = useState(() => createFolderStore(files, filters[0]))
  const { path, filter, entries, status, narrow, goTo } = useStore(folder)
  const field = useRef<HTMLInputElement>(null)

  useEffect(() => {
    // The proposed folder goes before the one remembered for this title. With null the store falls
    // back to the usual folder.
    folder.getState().begin(proposal.folder ?? lastFolder(title))
  }, [folder, proposal, title])
  // After the dialog, which selects the whole text.
  useEffect(() => field.current?.setSelectionRange(0, stemLength(proposal.name)), [proposal])

  const rename = (text: string) => {
    setName(text)
    // A refusal belongs to the text it was given for. Left standing, it would keep Save disabled.
    setRefusal(null)
  }
  /** Goes to the folder. The focus stays with the name, which isn't confirmed yet. */
  const goOn = (to: string) => {
    goTo(to)
    field.current?.focus()
  }
  // Without a separator the text still counts as a name and is checked as one.
  const isPath = beginsPath(name, path) && /[/\\]/.test(name)
  const problem = isPath ? null : nameProblem(name, isWindowsPath(path))
  const fullName = withExtension(name, filter)
  // Feeds the hint alone. `save` asks the disk again before anything is replaced.
  const isTaken =
    status.kind === 'listed' && entries.some((entry) => entry.kind === 'file' && entry.name === fullName)

  // `inFolder` differs from the folder on the screen when a whole path was typed.
  const save = async (typed: string, inFolder = path) => {
    const wanted = withExtension(typed, filter)
    try {
      const found = await files.resolvePath(joinPath(inFolder, wanted), inFolder)
      if (found.kind === 'folder') return setRefusal(`“${wanted}” is a folder. Choose another name.`)
      if (!found.parentExists) return setRefusal('This folder no longer exists.')
      // A missing file needs no consent, so the question comes up just for a name that exists.
      const agreed =
        found.kind === 'missing' ||
        (await confirm({
          title: `Replace “${wanted}”?`,
          text: `A file with this name is already in “${nameOf(inFolder)}”. Its content will be overwritten.`,
          confirm: 'Replace',
          danger: true,
        }))
      if (!agreed) return
      // Comes after the consent: a declined replacement leaves the remembered folder as it was.
      rememberFolder(title, inFolder)
      onAnswer(found.path)
    } catch (error) {
      setRefusal(extractErrorMessage(error))
    }
  }

  /** A whole path stands in place of the name. That of a folder only leads there. */
  const saveAtPath = async () => {
    try {
      const found = await files.resolvePath(name, path)
      if (found.kind === 'folder') {
        // The typed path has done its work as a way to the folder, so the proposed name takes its
        // place again.
        rename(proposal.name)
        return goOn(found.path)
      }
      const above = parentOf(found.path)
      if (!above || !found.parentExists) return setRefusal(`There is no folder “${above ?? found.path}”.`)
      // `problem` is null for a path, so its last part is checked here, by the rules of the system
      // its folder belongs to.
      const lastProblem = nameProblem(nameOf(found.path), isWindowsPath(above))
      // `save` may still add an extension: `/data/orders` with a CSV filter is saved as
      // `orders.csv` in `/data`.
      return lastProblem ? setRefusal(lastProblem) : await save(nameOf(found.path), above)
    } catch (error) {
      setRefusal(extractErrorMessage(error))
    }
  }

  // Either one disables Save. A path can be submitted even if the folder on the screen failed to
  // load.
  const error = problem ?? refusal
  return (
    <FileDialogFrame
      title={title}
      submit={{
        label: 'Save',
        disabled: error !== null || (!isPath && (!path || status.kind === 'failed')),
        run: () => (isPath ? saveAtPath() : save(name)),
      }}
      onClose={() => onAnswer(null)}
    >
      <FolderPane
        files={files}
        folder={folder}
        filters={filters}
        head={
          <div className="flex gap-2 border-line border-b bg-subtle px-3 pt-2.5 pb-2">
            <Field
              label="Name"
              className="min-w-0 flex-1"
              error={error}
              hint={
                isTaken ? (
                  <span className="text-amber-fg">
                    Replaces “{fullName}” in {nameOf(path)}
                  </span>
                ) : isPath ? (
                  'Saves the file at this path'
                ) : (
                  `Saves “${fullName}” in ${nameOf(path)}`
                )
              }
            >
              <TextField ref={field} value={name} onChange={rename} data-autofocus="" />
            </Field>
            {filters.length > 1 && (
              <Field label="Type" className="w-76">
                <FilterSelect
                  filters={filters}
                  value={filter}
                  onChange={(next) => {
                    // From CSV to Excel, `orders.csv` becomes `orders.xlsx`; a name without an
                    // extension of the old type stays as typed.
                    rename(forFilter(name, filter, next))
                    narrow({ filter: next })
                  }}
                />
              </Field>
            )}
          </div>
        }
        tools={<NewFolder files={files} path={path} onCreated={goOn} />}
        onPick={(entry) => entry.kind === 'file' && rename(entry.name)}
        onOpen={(entry) => {
          // `name` keeps its old value until the next render, so `save` gets the new one as an
          // argument.
          rename(entry.name)
          save(entry.name)
        }}
        onTypedFile={(found) => {
          const above = parentOf(found.path)
          if (!above || !found.parentExists) return `There is no folder “${above ?? found.path}”.`
          // Nothing is saved yet: the name and the folder are taken over, and Save is still to be
          // pressed.
          rename(nameOf(found.path))
          goOn(above)
          return null
        }}
      />
    </FileDialogFrame>
  )
}
