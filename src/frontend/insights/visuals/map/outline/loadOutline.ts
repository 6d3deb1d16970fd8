/*
 * Gives the outline of the United States for 'us' and of the world for every other name, importing
 * just the atlas it needs when called.
 */
import type { OutlineName } from '@/shared/insights/mapConfig'
import type { Outline } from '@/shared/insights/outlines/outline'
import { prepareUsOutline } from '@/shared/insights/outlines/usOutline'
import { prepareWorldOutline } from '@/shared/insights/outlines/worldOutline'

export const loadOutline = async (name: OutlineName): Promise<Outline> =>
  name === 'us'
    ? prepareUsOutline((await import('us-atlas/states-10m.json')).default)
    : prepareWorldOutline((await import('world-atlas/countries-110m.json')).default)
