import { createRequire } from 'node:module'

interface DateReader {
  parseOracleDate(bytes: Buffer, isLocal: boolean, isInServerZone: boolean): Date
}

/**
 * The client takes dates without a zone for times of this machine, where some hours don't exist, and cuts
 * their fraction to milliseconds. Has it read them as UTC, with all their digits.
 */
export const installExactDates = (): void => {
  const { BaseBuffer }: { BaseBuffer: { prototype: DateReader } } = createRequire(import.meta.url)(
    'oracledb/lib/impl/datahandlers/buffer.js',
  )
  const { parseOracleDate } = BaseBuffer.prototype
  const readExactly = function (this: DateReader, bytes: Buffer, _isLocal: boolean, isInServerZone: boolean) {
    const date = parseOracleDate.call(this, bytes, false, isInServerZone)
    const restOfFraction = bytes.length < 11 ? 0 : bytes.readUInt32BE(7) % 1e6
    const digits = String(restOfFraction).padStart(6, '0').replace(/0+$/, '')
    return date.toISOString().replace('Z', `${digits}Z`)
  }
  Object.assign(BaseBuffer.prototype, { parseOracleDate: readExactly })
}

/** A date to send. For a plain date, the client would send the hour in this machine's time zone. */
export class ServerDate extends Date {
  constructor(
    secondsInUtc: string,
    private readonly nanoseconds: number,
  ) {
    super(secondsInUtc)
  }

  override getFullYear(): number {
    return this.getUTCFullYear()
  }
  override getMonth(): number {
    return this.getUTCMonth()
  }
  override getDate(): number {
    return this.getUTCDate()
  }
  override getHours(): number {
    return this.getUTCHours()
  }
  override getMinutes(): number {
    return this.getUTCMinutes()
  }
  override getSeconds(): number {
    return this.getUTCSeconds()
  }
  /** The client cuts this to whole nanoseconds. The added half keeps it from losing one. */
  override getUTCMilliseconds(): number {
    return this.nanoseconds && (this.nanoseconds + 0.5) / 1e6
  }
}
