import { dialogExamples } from './dialogExamples'
import type { KitExample } from './KitPage'
import { menuExamples } from './menuExamples'
import { selectExamples } from './selectExamples'
import { toastExamples } from './toastExamples'

export const overlayExamples: KitExample[] = [
  ...menuExamples,
  ...selectExamples,
  ...dialogExamples,
  ...toastExamples,
]
