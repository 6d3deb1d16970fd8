/*
 * Carries out the tasks that the back end sends to this page and answers each under its own id.
 */
import type { PageTasks } from '@/bridge/shell'
import { extractErrorMessage } from '@/shared/errorMessage'
import { writeClipboard } from './clipboard'
import { pickFiles, pickSavePath } from './fileDialog/fileDialogStore'
import { setPageFullScreen } from './fullScreen'
import { askShell, onShellEvent } from './link'

type Carrying = {
  [K in keyof PageTasks]: (given: Parameters<PageTasks[K]>[0]) => Promise<ReturnType<PageTasks[K]>>
}

const tasks: Carrying = { pickFiles, pickSavePath, writeClipboard, setFullScreen: setPageFullScreen }

/**
 * K ties a task's kind to the argument which that task takes.
 */
const carryOut = <K extends keyof PageTasks>(kind: K, given: Parameters<PageTasks[K]>[0]) =>
  tasks[kind](given)

export const carryOutPageTasks = () =>
  onShellEvent('shell:task', async ({ id, task }) => {
    try {
      // Awaiting the task here brings its rejection to the catch, so that a failed task is
      // answered with an error message.
      await askShell('shell:answer', id, { value: await carryOut(task.kind, task.given) })
    } catch (error) {
      await askShell('shell:answer', id, { error: extractErrorMessage(error) })
    }
  })
