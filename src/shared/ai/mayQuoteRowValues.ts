/** How each engine begins to say that it can't read a statement, or doesn't know a name in it. */
const REFUSED_UNREAD = [
  /^\[Code 42(?:601|703|702|803|883|P01), Position \d+\]/,
  /^\[Code ER_(?:PARSE_ERROR|BAD_FIELD_ERROR|NO_SUCH_TABLE|NON_UNIQ_ERROR)\]/,
  /^\[Msg (?:102|156|195|207|208|209|4104|8120), Line \d+\][^\n]*$/,
  /^(?:\[[^\]]*\] )?ORA-009\d\d: /,
  /^(?:no such (?:table|column|function): |ambiguous column name: |near ".*": syntax error$|incomplete input$)/,
  /^(?:Parser|Binder|Catalog) Error: /,
]

/** An error that came while rows were processed may quote a value: "Key (email)=(…) already exists". */
export const mayQuoteRowValues = (error: string | undefined): boolean =>
  error !== undefined && !REFUSED_UNREAD.some((pattern) => pattern.test(error))
