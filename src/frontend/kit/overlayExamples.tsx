import type { KitExample } from './KitPage'

export const overlayExamples: KitExample[] = []
