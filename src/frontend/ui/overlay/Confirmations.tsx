import { useId, useState } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Field } from '@/frontend/ui/Field'
import { TextField } from '@/frontend/ui/TextField'
import { type Answer, type Question, useQuestions } from './confirm'
import { ModalSurface } from './ModalSurface'
import { Sheet } from './Sheet'

const QuestionDialog = ({ question, answer }: { question: Question; answer: (answer: Answer) => void }) => {
  const id = useId()
  const [typed, setTyped] = useState('')
  const { title, text, confirm, other, danger, typeToConfirm } = question
  const sheet = {
    title,
    description: text,
    footer: other && <Button onClick={() => answer('other')}>{other}</Button>,
    submit: {
      label: confirm,
      danger,
      disabled: typeToConfirm !== undefined && typed.trim() !== typeToConfirm,
      run: () => answer(true),
    },
    onClose: () => answer(false),
  }
  return (
    <ModalSurface
      {...sheet}
      id={id}
      role="alertdialog"
      className="top-[min(20%,180px)] mx-auto mb-auto w-100 max-w-[calc(100%-48px)] rounded-2xl starting:open:scale-98"
    >
      <Sheet {...sheet} id={id} closeButton={false}>
        {typeToConfirm !== undefined && (
          <Field
            label={
              <>
                Type <strong className="select-text font-semibold text-strong">{typeToConfirm}</strong> to
                confirm
              </>
            }
          >
            <TextField value={typed} onChange={setTyped} />
          </Field>
        )}
      </Sheet>
    </ModalSurface>
  )
}

/** Shows the questions of `confirm`. The window has one. */
export const Confirmations = () =>
  useQuestions().map(({ id, answer, ...question }) => (
    <QuestionDialog key={id} question={question} answer={answer} />
  ))
