import { pickFiles } from '@/frontend/shell/fileDialog/fileDialogStore'
import { shellFiles } from '@/frontend/shell/fileDialog/shellFiles'

/** Begins at the key in use, else in the folder where the system's own tools keep them. */
export const pickPrivateKey = async (current: string): Promise<string | undefined> => {
  const { path, kind } = await shellFiles.resolvePath(current.trim() || '~/.ssh', '/')
  const chosen = await pickFiles({
    title: 'Choose a private key',
    defaultPath: kind === 'missing' ? undefined : path,
  })
  return chosen?.[0]
}
