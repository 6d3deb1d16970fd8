import { useEffect, useState } from 'react'
import { findTableForms, type TableForms } from '@/frontend/state/workbench/tableForms'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { isSameData } from '@/shared/isSameData'

type Form<Kind extends keyof TableForms> = NonNullable<TableForms[Kind]>

/** The fields of a change to a table. What is typed in them is there again when the user comes back to the page. */
export const useKeptForm = <Kind extends keyof TableForms>(
  { fullName }: CatalogTable,
  kind: Kind,
  untouched: Form<Kind>,
) => {
  const readKept = () => findTableForms(useWorkbenchStore.getState(), fullName)[kind]
  const [form, setForm] = useState<Form<Kind>>(() => readKept() ?? untouched)
  const kept = isSameData(form, untouched) ? undefined : form
  useEffect(() => {
    if (kept !== readKept()) useWorkbenchStore.getState().keepTableForms(fullName, { [kind]: kept })
  })
  return {
    form,
    change: (fields: Partial<Form<Kind>>) => setForm((now) => ({ ...now, ...fields })),
    /** Whether the form still waits as it was here, perhaps on a page that isn't shown. */
    isKept: () => kept !== undefined && readKept() === kept,
  }
}
