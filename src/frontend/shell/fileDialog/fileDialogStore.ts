import { create } from 'zustand'
import type { OpenDialogOptions, SaveDialogOptions } from '@/bridge/shell'
import { socket } from '@/frontend/shell/link'

/** `requestId` is that of the request which waits for the answer; undefined when the page itself asks. */
type FileQuestion = { id: number; requestId: number | undefined } & (
  | { kind: 'open'; options: OpenDialogOptions; answer: (paths: string[] | null) => void }
  | { kind: 'save'; options: SaveDialogOptions; answer: (path: string | null) => void }
)

/** The first one is on the screen, the others wait. */
export const useFileQuestions = create<readonly FileQuestion[]>(() => [])

let lastId = 0

/** Numbers a question, and the answer that takes it off the queue. */
const open = <Answer>(resolve: (answer: Answer) => void) => {
  lastId += 1
  const id = lastId
  const answer = (value: Answer) => {
    useFileQuestions.setState((questions) => questions.filter((other) => other.id !== id), true)
    resolve(value)
  }
  return { id, answer }
}

/** Lets the user choose existing files; null when cancelled. `<FileDialogs />` shows the dialog. */
export const pickFiles = (options: OpenDialogOptions, requestId?: number) =>
  new Promise<string[] | null>((resolve) => {
    const question = { ...open(resolve), requestId, kind: 'open', options } as const
    useFileQuestions.setState((questions) => [...questions, question], true)
  })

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
  new Promise<string | null>((resolve) => {
    const question = { ...open(resolve), requestId, kind: 'save', options } as const
    useFileQuestions.setState((questions) => [...questions, question], true)
  })
