import { SqlCodeEditor } from './code/SqlCodeEditor'
import { ResultsSplit } from './ResultsSplit'
import { SqlResults } from './results/SqlResults'
import { runByKey } from './runShownSql'
import { SqlEditorHeader } from './SqlEditorHeader'
import { useSaveQuery } from './useSaveQuery'

export const SqlEditorView = () => {
  const { triggerSave, saveDialog } = useSaveQuery()
  return (
    <section aria-label="SQL Editor" className="@container flex h-full flex-col" onKeyDownCapture={runByKey}>
      <SqlEditorHeader onSave={triggerSave} />
      <ResultsSplit editor={<SqlCodeEditor />} results={<SqlResults />} />
      {saveDialog}
    </section>
  )
}
