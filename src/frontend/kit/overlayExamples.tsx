/*
 * Joins the menu, dialog and toast examples in the order in which the page shows them.
 */
import { dialogExamples } from './dialogExamples'
import type { KitExample } from './KitPage'
import { menuExamples } from './menuExamples'
import { toastExamples } from './toastExamples'

export const overlayExamples: KitExample[] = [...menuExamples, ...dialogExamples, ...toastExamples]
