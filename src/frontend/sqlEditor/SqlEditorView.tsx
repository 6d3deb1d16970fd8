import { SqlCodeEditor } from './code/SqlCodeEditor'
import { ResultsSplit } from './ResultsSplit'
import { SqlResults } from './results/SqlResults'
import { runByKey } from './runShownSql'
import { SqlEditorHeader } from './SqlEditorHeader'
import { useSaveQuery } from './useSaveQuery'

export const SqlEditorView = () => {
  const { save, saveDialog } = useSaveQuery()
  return (
    <section aria-label="SQL Editor" className="@container flex h-full flex-col" onKeyDownCapture={runByKey}>
      <SqlEditorHeader onSave={save} />
      <ResultsSplit editor={<SqlCodeEditor />} results={<SqlResults />} />
      {saveDialog}
    </section>
  )
}
