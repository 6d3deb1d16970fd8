/** Whole lines where they are short enough. */
const PART = /.{1,5000}(?<=\n|$)|.{1,5000}/gsu

/**
 * SQL of any length to read, without colours. Only what is in sight is laid out: a script can be megabytes long, and so
 * can a line. The parts are inline, since a copy would have a line break behind each block.
 */
export const PlainSql = ({ sql }: { sql: string }) => (
  <span className="block whitespace-pre-wrap [overflow-wrap:anywhere]">
    {sql.match(PART)?.map((part, index) => (
      <span
        // biome-ignore lint/suspicious/noArrayIndexKey: the text is replaced as a whole
        key={index}
        className="inline-block w-full align-top [contain-intrinsic-height:auto_2000px] [content-visibility:auto]"
      >
        {part}
      </span>
    ))}
  </span>
)
