import type { ProjectFileErrorCode } from '@/shared/projects/projectInspection'

/** Why a file is not read. It ends the reading, and becomes a value at the reader's edge. */
export class ProjectRefusal extends Error {
  constructor(
    message: string,
    readonly errorCode: ProjectFileErrorCode,
  ) {
    super(message)
  }
}

export function refuseUnless(
  isSound: unknown,
  message: string,
  errorCode: ProjectFileErrorCode = 'INVALID_SCHEMA',
): asserts isSound {
  if (!isSound) throw new ProjectRefusal(message, errorCode)
}

/** A value for a message. `String` would call a member "toString", which the file may define. */
export const asText = (value: unknown): string =>
  typeof value === 'object' ? JSON.stringify(value) : String(value)
