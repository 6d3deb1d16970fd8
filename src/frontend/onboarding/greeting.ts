/*
 * Builds the greeting line from the local hour and the cleaned name; an empty name leaves just the
 * greeting, without a comma.
 */
import { normalizeUserDisplayName } from './displayName'

export const getTimeOfDayGreeting = (now = new Date()): string => {
  const hour = now.getHours()
  if (hour >= 5 && hour < 12) return 'Good morning'
  return hour >= 12 && hour < 17 ? 'Good afternoon' : 'Good evening'
}

export const formatGreetingHeading = (name: string, now = new Date()): string =>
  [getTimeOfDayGreeting(now), normalizeUserDisplayName(name)].filter(Boolean).join(', ')
