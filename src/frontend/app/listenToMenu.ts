import { workbench } from '@/frontend/shell/workbench'
import { toast } from '@/frontend/ui/overlay/toast'

const notBuilt = (what: string) => () => {
  toast.info(`${what} can't be done yet. It comes with a later version.`)
}

/** The menu's commands and the system's requests to open a project. Answers what ends the listening. */
export const listenToMenu = () => {
  const stops = [
    workbench.project.onMenuNewConnection(notBuilt('Connecting to a database')),
    workbench.project.onMenuOpenProject(notBuilt('Opening a project')),
    workbench.project.onMenuSaveProjectAs(notBuilt('Saving a project')),
    workbench.project.onOpenProjectFile(notBuilt('Opening a project')),
  ]
  return () => {
    for (const stop of stops) stop()
  }
}
