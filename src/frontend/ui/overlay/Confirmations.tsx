/*
 * Maps each pending question from `useQuestions` to an alert dialog and sends back one of three
 * answers. The submit button gives `true`, the optional extra button gives `'other'`, and closing
 * gives `false`.
 */
import { useId } from 'react'
import { Button } from '@/frontend/ui/Button'
import { type Answer, type Question, useQuestions } from './confirm'
import { ModalSurface } from './ModalSurface'
import { Sheet } from './Sheet'

const QuestionDialog = ({ question, answer }: { question: Question; answer: (answer: Answer) => void }) => {
  const id = useId()
  const { title, text, confirm, other, danger } = question
  // Spread into both the surface and the sheet, so the Enter key and the visible button run the
  // same `submit`.
  const sheet = {
    title,
    description: text,
    footer: other && <Button onClick={() => answer('other')}>{other}</Button>,
    submit: { label: confirm, danger, run: () => answer(true) },
    onClose: () => answer(false),
  }
  return (
    <ModalSurface
      {...sheet}
      id={id}
      role="alertdialog"
      className="top-[min(20%,180px)] mx-auto mb-auto w-100 max-w-[calc(100%-48px)] rounded-2xl starting:open:scale-98"
    >
      <Sheet {...sheet} id={id} closeButton={false} />
    </ModalSurface>
  )
}

/** Shows the questions of `confirm`. The window has one. */
export const Confirmations = () =>
  useQuestions().map(({ id, answer, ...question }) => (
    <QuestionDialog key={id} question={question} answer={answer} />
  ))
