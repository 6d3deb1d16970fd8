import { useFileQuestions } from './fileDialogStore'
import { OpenFileDialog } from './OpenFileDialog'
import { SaveFileDialog } from './SaveFileDialog'
import { shellFiles } from './shellFiles'

/** The place where `pickFiles` and `pickSavePath` ask; once in the window. */
export const FileDialogs = () => {
  const question = useFileQuestions(([first]) => first)
  if (!question) return null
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
