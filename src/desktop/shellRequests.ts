import type { WireArguments } from '@/bridge/protocol'
import type { MenuRole, ShellRequests } from '@/bridge/shell'
import type { MainWindow } from './mainWindow'
import type { PublishedMenu } from './menu'
import type { PageTaskList } from './pageTasks'
import type { PageClient } from './server/pageClient'
import { createFolder, listFolder, resolvePath } from './system/folders'
import { listPlaces } from './system/places'

interface ShellState {
  readonly tasks: PageTaskList
  readonly window: MainWindow | null
  readonly menu: PublishedMenu
  pageLoaded(client: PageClient): void
  quit(): void
}

type Answers = {
  [K in keyof ShellRequests]: (
    ...args: Parameters<ShellRequests[K]>
  ) => ReturnType<ShellRequests[K]> | Promise<ReturnType<ShellRequests[K]>>
}

/** Answers the shell's own half in the page; undefined for any other request. */
export const answerShellRequest = (
  shell: ShellState,
  client: PageClient,
  channel: string,
  args: WireArguments,
): Promise<unknown> | undefined => {
  const roles: Partial<Record<MenuRole, () => void>> = {
    minimize: () => shell.window?.minimize(),
    toggleFullScreen: () => shell.window?.setFullScreen(!shell.window.isFullScreen),
    toggleDevTools: () => shell.window?.frame.openDevTools(),
    quit: () => shell.quit(),
  }
  const answers: Answers = {
    'shell:loaded': () => shell.pageLoaded(client),
    'shell:answer': (id, answer) => shell.tasks.answer(id, answer),
    'shell:fullScreenChanged': (isFullScreen) => shell.window?.reportFullScreen(isFullScreen),
    'shell:getMenu': () => shell.menu.view,
    'shell:runMenuCommand': (id) => shell.menu.commands.get(id)?.(),
    'shell:runMenuRole': (role) => roles[role]?.(),
    'shell:listPlaces': listPlaces,
    'shell:listFolder': listFolder,
    'shell:resolvePath': resolvePath,
    'shell:createFolder': createFolder,
    'shell:getFilePath': (carrierId) => shell.window?.frame.getFilePath(carrierId) ?? '',
  }
  const answer: ((...args: never[]) => unknown) | undefined = Object.hasOwn(answers, channel)
    ? answers[channel as keyof ShellRequests]
    : undefined
  return answer && (async () => answer(...(Object.values(args) as never[])))()
}
