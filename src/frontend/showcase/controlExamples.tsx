/*
 * Joins the control examples of six modules into one list; the spread order below is the order in
 * which the groups follow each other.
 */
import { buttonExamples } from './buttonExamples'
import { choiceExamples } from './choiceExamples'
import { fieldExamples } from './fieldExamples'
import { frameExamples } from './frameExamples'
import type { KitExample } from './KitPage'
import { listExamples } from './listExamples'
import { messageExamples } from './messageExamples'

export const controlExamples: KitExample[] = [
  ...buttonExamples,
  ...fieldExamples,
  ...choiceExamples,
  ...frameExamples,
  ...listExamples,
  ...messageExamples,
]
