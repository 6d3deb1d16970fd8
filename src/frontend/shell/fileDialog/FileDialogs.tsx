/*
 * Draws the first waiting question as an open or a save dialog and hands the dialog's answer back
 * to it.
 */
import { useFileQuestions } from './fileDialogStore'
import { OpenFileDialog } from './OpenFileDialog'
import { SaveFileDialog } from './SaveFileDialog'
import { shellFiles } from './shellFiles'

/** Shows the questions of `pickFile` and `pickSavePath`. The window has one. */
export const FileDialogs = () => {
  // Later questions wait until the first has left the store.
  const question = useFileQuestions(([first]) => first)
  if (!question) return null
  // Keyed by question, so the next one of the same kind starts with fresh state.
  return question.kind === 'open' ? (
    <OpenFileDialog
      key={question.id}
      options={question.options}
      files={shellFiles}
      onAnswer={question.answer}
    />
  ) : (
    <SaveFileDialog
      key={question.id}
      options={question.options}
      files={shellFiles}
      onAnswer={question.answer}
    />
  )
}
