import type { KitExample } from './KitPage'

export const controlExamples: KitExample[] = []
