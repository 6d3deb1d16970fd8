import { create } from 'zustand'
import type { OpenDialogOptions, SaveDialogOptions } from '@/bridge/shell'

type FileQuestion = { id: number } & (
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
export const pickFiles = (options: OpenDialogOptions) =>
  new Promise<string[] | null>((resolve) => {
    const question = { ...open(resolve), kind: 'open', options } as const
    useFileQuestions.setState((questions) => [...questions, question], true)
  })

/**
 * The request `asked` opens a file dialog, but its answer is no longer needed. Cancels the dialog, even if it
 * isn't open yet.
 */
export const withdrawFileQuestion = (asked: Promise<unknown>): void => {
  const decline = ([question]: readonly FileQuestion[]) => {
    if (!question) return
    // The next question is for someone else.
    stop()
    question.answer(null)
  }
  const stop = useFileQuestions.subscribe(decline)
  void asked.finally(stop).catch(() => {})
  decline(useFileQuestions.getState())
}

/** Asks where a new file goes; null when cancelled. The user has agreed if this replaces a file. */
export const pickSavePath = (options: SaveDialogOptions) =>
  new Promise<string | null>((resolve) => {
    const question = { ...open(resolve), kind: 'save', options } as const
    useFileQuestions.setState((questions) => [...questions, question], true)
  })
