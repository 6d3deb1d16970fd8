/*
 * Opens the native dialogs for saving, opening and relinking project files, and shows a file in
 * its folder. The functions keep no state and reach the system through the desktop they are given.
 * A cancelled save is null, while a file that can't be shown comes back as a failed outcome.
 */
import { existsSync } from 'node:fs'
import { resolve } from 'node:path'
import { ALL_FILES, getFileDialogFilters } from '@/backend/connections/dataFileFilters'
import type { FileFilter } from '@/bridge/shell'
import type { Desktop } from '@/desktop/desktop'
import { APP_BRANDING } from '@/shared/app/branding'
import type { DataSourceType } from '@/shared/data/dataSourceType'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { Outcome } from '@/shared/outcome'
import { PROJECT_FILE_EXTENSION, sanitizeProjectFileName } from '@/shared/projects/projectFile'

const { productName } = APP_BRANDING

const PROJECT_FILES: FileFilter = { name: `${productName} Project (*.omproj)`, extensions: ['omproj'] }

export const pickSaveProjectPath = async (desktop: Desktop, name: string = productName) => {
  const path = await desktop.pickSavePath({
    title: `Save ${productName} Project`,
    defaultPath: sanitizeProjectFileName(name),
    filters: [PROJECT_FILES],
  })
  if (!path) return null
  // The user may type a name without the extension. The comparison ignores case, so "SALES.OMPROJ"
  // doesn't get a second one.
  return path.toLowerCase().endsWith(PROJECT_FILE_EXTENSION) ? path : path + PROJECT_FILE_EXTENSION
}

export const pickOpenProjectFile = (desktop: Desktop) =>
  desktop.pickFile({ title: `Open ${productName} Project`, filters: [PROJECT_FILES, ALL_FILES] })

export const pickRelinkFile = (desktop: Desktop, sourceType: DataSourceType) =>
  desktop.pickFile({ title: 'Locate Data File', filters: getFileDialogFilters(sourceType) })

export const revealInFolder = async (desktop: Desktop, filePath: string): Promise<Outcome> => {
  // The file may have been moved or deleted since its path was noted.
  if (!filePath || !existsSync(filePath)) return { ok: false, error: 'File no longer exists on disk.' }
  try {
    await desktop.showInFolder(resolve(filePath))
    return { ok: true }
  } catch (error) {
    // A desktop that throws or rejects ends up here, so the caller has one kind of failure to
    // handle.
    return { ok: false, error: extractErrorMessage(error) }
  }
}
