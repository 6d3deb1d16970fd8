/*
 * Maps the channels that concern the window, menu, tasks and folders to handlers, and returns one
 * function that looks a channel up and runs its handler. Handlers read the shell state at the time
 * of each request, so a window that opens later or a menu that is replaced takes effect without
 * building the table again.
 */
import type { WireArguments } from '@/bridge/protocol'
import type { MenuRole, ShellRequests } from '@/bridge/shell'
import type { MainWindow } from './mainWindow'
import type { PublishedMenu } from './menu'
import type { PageTaskList } from './pageTasks'
import { createFolder, listFolder, resolvePath } from './system/folders'
import { listPlaces } from './system/places'

interface ShellState {
  readonly tasks: PageTaskList
  readonly window: MainWindow | null
  readonly menu: PublishedMenu
  pageLoaded(): void
  quit(): void
}

/**
 * Ties the table to the protocol: a channel without a handler, or with the wrong arguments,
 * doesn't compile.
 */
type Answers = {
  [K in keyof ShellRequests]: (
    ...args: Parameters<ShellRequests[K]>
  ) => ReturnType<ShellRequests[K]> | Promise<ReturnType<ShellRequests[K]>>
}

/** Handles the page's requests to the shell; undefined for any other request. */
export const createShellAnswers = (shell: ShellState) => {
  const roles: Partial<Record<MenuRole, () => void>> = {
    minimize: () => shell.window?.minimize(),
    toggleFullScreen: () => shell.window?.setFullScreen(!shell.window.isFullScreen),
    toggleDevTools: () => shell.window?.frame.openDevTools(),
    quit: () => shell.quit(),
  }
  // Without a window, window requests do nothing, and `shell:getFilePath` gives an empty string.
  const answers: Answers = {
    'shell:loaded': () => shell.pageLoaded(),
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
  // A map finds only the listed channels; a plain object would also find inherited names such as
  // `toString`.
  const byChannel = new Map<string, (...args: never[]) => unknown>(Object.entries(answers))
  return (channel: string, args: WireArguments): Promise<unknown> | undefined => {
    const answer = byChannel.get(channel)
    // The async wrapper turns a handler's immediate throw into a rejected promise.
    return answer && (async () => answer(...(Object.values(args) as never[])))()
  }
}
