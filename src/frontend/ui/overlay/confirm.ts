import type { ReactNode } from 'react'
import { create } from 'zustand'

export interface Question {
  title: string
  text?: ReactNode
  /** The button that answers yes, named after what it does: "Delete". */
  confirm: string
  cancel?: string
  /** Deletes or overwrites something. */
  danger?: boolean
  /** Asks to type this name first. */
  typeToConfirm?: string
}

interface OpenQuestion extends Question {
  id: number
  answer: (yes: boolean) => void
}

export const useQuestions = create<readonly OpenQuestion[]>(() => [])

let lastId = 0

/** Asks in a dialog; anything but the confirming button is a no. `<Confirmations />` shows it. */
export const confirm = (question: Question) =>
  new Promise<boolean>((resolve) => {
    lastId += 1
    const id = lastId
    const answer = (yes: boolean) => {
      useQuestions.setState((open) => open.filter((other) => other.id !== id), true)
      resolve(yes)
    }
    useQuestions.setState((open) => [...open, { ...question, id, answer }], true)
  })

/** False while the same question is open, so that a double click neither asks nor runs twice. */
export const confirmOnce = async (question: Question): Promise<boolean> =>
  !useQuestions.getState().some(({ title }) => title === question.title) && confirm(question)
