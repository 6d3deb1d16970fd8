/*
 * Defines the filter of the sample library, the choices it offers, and the pure function that
 * applies it to a list of packs. A pack has to pass all four conditions, and `NO_FILTER` is the
 * value under which none of them restricts anything.
 */
import type {
  SamplePackCategory,
  SamplePackSummary,
  SamplePackVisualTag,
} from '@/shared/samples/samplePackSummary'
import { wordsOf } from '@/shared/wordsOf'

/**
 * `shortLabel` goes on the tabs, while the full `label` becomes part of the text that is searched.
 */
export const SAMPLE_INDUSTRY_CATEGORIES: { id: SamplePackCategory; label: string; shortLabel: string }[] = [
  { id: 'commerce-revenue', label: 'Commerce & Revenue', shortLabel: 'Commerce' },
  { id: 'finance-risk-people', label: 'Finance, Risk & People', shortLabel: 'Finance & HR' },
  { id: 'operations-property', label: 'Operations & Property', shortLabel: 'Operations' },
  { id: 'health-energy-education', label: 'Healthcare, Energy & Education', shortLabel: 'Health & Energy' },
  {
    id: 'digital-hospitality-telecom',
    label: 'Digital, Hospitality & Telecom',
    shortLabel: 'Digital & Telecom',
  },
]

export const VISUAL_TAG_FILTER_OPTIONS: SamplePackVisualTag[] = [
  'SCORECARD',
  'DECOMP',
  'CALENDAR',
  'MAP',
  'PIVOT',
  'SHEET',
]

/**
 * 'all' and null both stand for no restriction.
 */
export interface PackFilter {
  search: string
  category: SamplePackCategory | 'all'
  tag: SamplePackVisualTag | null
  createdOnly: boolean
}

export const NO_FILTER: PackFilter = { search: '', category: 'all', tag: null, createdOnly: false }

/**
 * An active pack counts as created too.
 */
export const isCreated = ({ status }: SamplePackSummary): boolean => status !== 'ready'

/**
 * Lower case, as the search words are; they wouldn't match otherwise.
 */
const searchTextOf = (pack: SamplePackSummary) =>
  [
    pack.name,
    pack.slug,
    pack.industry,
    pack.tagline,
    pack.description,
    SAMPLE_INDUSTRY_CATEGORIES.find(({ id }) => id === pack.category)?.label,
    ...pack.tableNames,
    ...pack.visualTags,
  ]
    .join(' ')
    .toLowerCase()

/** In the order of the listing, which has the featured packs first. */
export const filterPacks = (
  packs: readonly SamplePackSummary[],
  { search, category, tag, createdOnly }: PackFilter,
): SamplePackSummary[] => {
  // Each word has to occur somewhere, in any order and also inside a longer word: "rev" finds the
  // packs under "Commerce & Revenue".
  const words = wordsOf(search.toLowerCase())
  return packs.filter(
    (pack) =>
      (category === 'all' || category === pack.category) &&
      (tag === null || pack.visualTags.includes(tag)) &&
      (!createdOnly || isCreated(pack)) &&
      words.every((word) => searchTextOf(pack).includes(word)),
  )
}
