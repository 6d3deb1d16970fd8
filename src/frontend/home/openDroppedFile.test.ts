/*
 * Runs a dropped file through the real handler with a mocked save and path lookup, then checks the
 * resulting store state. The cases cover the direct connection, the two ways into the dialog,
 * projects and refused files.
 */
import { expect, test, vi } from 'vitest'
import { workbench } from '@/frontend/shell/workbench'
import { profileOf, startWorkbench, toastTexts } from '@/frontend/state/testing/testWorkbench'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { openDroppedFile } from './openDroppedFile'

/**
 * The store is read only after the drop has finished, so the returned state holds what the drop
 * changed.
 */
const drop = async (name: string, path: string, canSave = true) => {
  const save = vi.fn((_: ConnectionProfileInput) => {
    if (!canSave) throw new Error('The disk is full.')
    return profileOf('dropped')
  })
  const store = startWorkbench({ connections: { save } })
  vi.spyOn(workbench.project, 'getPathForFile').mockResolvedValue(path)
  await openDroppedFile(new File([], name))
  return { state: store(), save }
}

test('a data file is saved as a connection and opened', async () => {
  const { state, save } = await drop('Stock.accdb', '/data/Stock.accdb')
  expect(save).toHaveBeenCalledWith({
    name: 'Stock.accdb',
    type: 'access',
    environment: 'local',
    filePath: '/data/Stock.accdb',
    readOnly: true,
  })
  expect(state).toMatchObject({ activeConnectionId: 'dropped', activeView: 'explorer' })
})

// An empty path skips the save, while a failing save is swallowed. Both must end in the same
// dialog, preset to the type inferred from the name.
test.each([
  ['without a path', '', true],
  ['that can not be saved', '/data/a.csv', false],
])('a data file %s goes on in the connection dialog', async (_, path, canSave) => {
  const { state } = await drop('a.csv', path, canSave)
  expect(state).toMatchObject({ connectModalOpen: true, connectInitialType: 'csv', activeView: 'home' })
})

test('a project opens as one, and anything else is refused', async () => {
  const project = await drop('Team.OMPROJ', '/data/Team.omproj')
  expect(project.state.openProjectInitialFilePath).toBe('/data/Team.omproj')

  // A refused file must not reach the save, even though its path is known.
  const text = await drop('notes.txt', '/data/notes.txt')
  expect(text.save).not.toHaveBeenCalled()
  expect(toastTexts()).toEqual(['Supported files: .omproj, .xlsx, .csv, .accdb, .mdb, .sqlite, .db'])
})
