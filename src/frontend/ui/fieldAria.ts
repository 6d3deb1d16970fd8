import { createContext, useContext } from 'react'

/** What ties a control to the label, hint and error of the Field around it. */
interface FieldAria {
  id: string
  'aria-labelledby': string
  'aria-describedby': string | undefined
  'aria-invalid': true | undefined
}

export const FieldContext = createContext<FieldAria | undefined>(undefined)

/** Spread the result on the control's own element, before its other properties. */
export const useFieldAria = () => useContext(FieldContext)
