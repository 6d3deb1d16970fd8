/*
 * Joins the button, field and list examples in the order in which the page shows them.
 */
import { buttonExamples } from './buttonExamples'
import { fieldExamples } from './fieldExamples'
import type { KitExample } from './KitPage'
import { listExamples } from './listExamples'

export const controlExamples: KitExample[] = [...buttonExamples, ...fieldExamples, ...listExamples]
