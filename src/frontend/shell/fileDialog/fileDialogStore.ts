import { create } from 'zustand'
import type { OpenDialogOptions, SaveDialogOptions } from '@/bridge/shell'
import { socket } from '@/frontend/shell/link'

type Asked = { kind: 'open'; options: OpenDialogOptions } | { kind: 'save'; options: SaveDialogOptions }

type FileQuestion = Asked & {
  id: number
  /** Of the request which waits for the answer; undefined when the page itself asks. */
  requestId: number | undefined
  answer: (path: string | null) => void
}

/** The first one is on the screen, the others wait. */
export const useFileQuestions = create<readonly FileQuestion[]>(() => [])

let lastId = 0

/** The answer takes the question off the queue. */
const ask = (asked: Asked, requestId: number | undefined) =>
  new Promise<string | null>((resolve) => {
    lastId += 1
    const id = lastId
    const answer = (path: string | null) => {
      useFileQuestions.setState((questions) => questions.filter((other) => other.id !== id), true)
      resolve(path)
    }
    useFileQuestions.setState((questions) => [...questions, { ...asked, id, requestId, answer }], true)
  })

/** Lets the user choose an existing file; null when cancelled. `<FileDialogs />` shows the dialog. */
export const pickFile = (options: OpenDialogOptions, requestId?: number) =>
  ask({ kind: 'open', options }, requestId)

/**
 * The request behind `asked` opens a file dialog, but its answer is no longer needed. Cancels the dialog, even
 * if it isn't open yet.
 */
export const withdrawFileQuestion = (asked: Promise<unknown>): void => {
  const requestId = socket.requestIdOf(asked)
  if (requestId === undefined) return
  const decline = (questions: readonly FileQuestion[]) =>
    questions.find((question) => question.requestId === requestId)?.answer(null)
  const stop = useFileQuestions.subscribe(decline)
  void asked.finally(stop).catch(() => {})
  decline(useFileQuestions.getState())
}

/** Asks where a new file goes; null when cancelled. The user has agreed if this replaces a file. */
export const pickSavePath = (options: SaveDialogOptions, requestId?: number) =>
  ask({ kind: 'save', options }, requestId)
