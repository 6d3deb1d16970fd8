import { workbench } from '@/frontend/shell/workbench'
import { toast } from '@/frontend/ui/overlay/toast'

const notBuilt = (what: string) => () => {
  toast.info(`${what} can't be done yet. It comes with a later version.`)
}

const openProject = notBuilt('Opening a project')

/** The menu's commands and the system's requests to open a project. Answers what ends the listening. */
export const listenToMenu = () => {
  const stops = [
    workbench.project.onMenuNewConnection(notBuilt('Connecting to a database')),
    workbench.project.onMenuOpenProject(openProject),
    workbench.project.onMenuSaveProjectAs(notBuilt('Saving a project')),
    workbench.project.onOpenProjectFile(openProject),
  ]
  // One that was named before this page could listen.
  workbench.project.consumePendingOpenFile().then(
    (path) => path && openProject(),
    () => {},
  )
  return () => {
    for (const stop of stops) stop()
  }
}
