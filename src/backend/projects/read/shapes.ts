import { isRecord } from '@/shared/isRecord'
import { readMembers } from '@/shared/storedValues'

/**
 * Reads a `T` from an untrusted value, or nothing. It fits exactly this type, so the compiler reports a
 * member or a choice that is added to the type but not to its shape.
 */
export interface Shape<in out T> {
  read(value: unknown): T | undefined
}

/** If this member is missing, the whole record is invalid. */
interface Needed<in out T> {
  needed: Shape<T>
}

type Members<T> = {
  [Name in keyof T]-?: object extends Pick<T, Name> ? Shape<NonNullable<T[Name]>> : Needed<T[Name]>
}

export const need = <T>(needed: Shape<T>): Needed<T> => ({ needed })

export const orElse = <T>({ read }: Shape<T>, fallback: NoInfer<T>): Needed<T> =>
  need({ read: (value) => read(value) ?? fallback })

export const when = <T>(fits: (value: unknown) => value is T): Shape<T> => ({
  read: (value) => (fits(value) ? value : undefined),
})

export const TEXT = when((value) => typeof value === 'string')
export const TEXT_OR_BLANK = orElse(TEXT, '')
export const FLAG = when((value) => typeof value === 'boolean')

export const between = (min: number, max: number): Shape<number> =>
  when((value): value is number => typeof value === 'number' && value >= min && value <= max)

export const NUMBER = between(-Number.MAX_VALUE, Number.MAX_VALUE)

export const among = <const Choices extends readonly unknown[]>(...choices: Choices) =>
  when((value): value is Choices[number] => choices.includes(value))

/** Entries that don't fit are left out. */
export const listOf = <T>({ read }: Shape<T>): Shape<T[]> => ({
  read: (value) =>
    Array.isArray(value) ? value.map(read).filter((entry) => entry !== undefined) : undefined,
})

/** For members that the user has named. */
export const mapOf = <T>({ read }: Shape<T>): Shape<Record<string, T>> => ({
  read: (value) => (isRecord(value) ? readMembers(value, read) : undefined),
})

type AnyMembers = Record<string, Pick<Shape<unknown>, 'read'> | { needed: Pick<Shape<unknown>, 'read'> }>

const readNamed = (members: AnyMembers, value: unknown) => {
  if (!isRecord(value)) return undefined
  const entries: [string, unknown][] = []
  for (const [name, member] of Object.entries(members)) {
    const fitting = ('needed' in member ? member.needed : member).read(value[name])
    if (fitting !== undefined) entries.push([name, fitting])
    else if ('needed' in member) return undefined
  }
  return Object.fromEntries(entries)
}

/** Only the named members are taken. `Members` vouches for the type of the result. */
export const record = <T>(members: Members<NoInfer<T>> & AnyMembers): Shape<T> => ({
  read: (value) => readNamed(members, value) as T | undefined,
})

/** A union of records, told apart by one member. */
export const byTag = <T extends Record<Tag, string>, Tag extends string>(
  tag: Tag,
  variants: NoInfer<{ [Kind in T[Tag]]: Members<Omit<Extract<T, Record<Tag, Kind>>, Tag>> & AnyMembers }>,
): Shape<T> => {
  const shapes = new Map<unknown, AnyMembers>(Object.entries(variants))
  return {
    read: (value) => {
      const members = isRecord(value) && shapes.get(value[tag])
      return members ? (readNamed({ [tag]: TEXT, ...members }, value) as T | undefined) : undefined
    },
  }
}
