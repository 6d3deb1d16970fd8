import type { ReactNode } from 'react'
import { create } from 'zustand'

export interface Question {
  title: string
  text?: ReactNode
  /** The button that answers yes, named after what it does: "Delete". */
  confirm: string
  /** A button that does something else than the confirming one. */
  other?: string
  /** Deletes or overwrites something. */
  danger?: boolean
}

export type Answer = boolean | 'other'

interface OpenQuestion extends Question {
  id: number
  answer: (answer: Answer) => void
}

export const useQuestions = create<readonly OpenQuestion[]>(() => [])

let lastId = 0

/** Asks in a dialog; Escape, a click outside and "Cancel" are a no. `<Confirmations />` shows it. */
export const ask = (question: Question) =>
  new Promise<Answer>((resolve) => {
    lastId += 1
    const id = lastId
    const answer = (given: Answer) => {
      useQuestions.setState((open) => open.filter((other) => other.id !== id), true)
      resolve(given)
    }
    useQuestions.setState((open) => [...open, { ...question, id, answer }], true)
  })

export const confirm = async (question: Omit<Question, 'other'>): Promise<boolean> =>
  (await ask(question)) === true

/** False while the same question is open, so that a double click neither asks nor runs twice. */
export const confirmOnce = async (question: Omit<Question, 'other'>): Promise<boolean> =>
  !useQuestions.getState().some(({ title }) => title === question.title) && confirm(question)
