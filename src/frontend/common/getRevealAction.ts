import { workbench } from '@/frontend/shell/workbench'

/** For a toast or a button: shows a file that was just written in the system's file manager. */
export const getRevealAction = (platform: string, filePath: string) => ({
  label: platform === 'darwin' ? 'Reveal in Finder' : 'Show in Explorer',
  onClick: () => void workbench.project.revealInFolder(filePath).catch(() => {}),
})
