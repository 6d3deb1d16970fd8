/** Where a click on a metric leads. */
export type ScorecardDrillTarget =
  | { kind: 'decomp'; explainByField?: string }
  | { kind: 'calendar'; dateField?: string }
  | { kind: 'insight'; insightId: string; insightNameSnapshot?: string }
  | { kind: 'saved_query'; savedQueryId: string; queryNameSnapshot?: string }
  | { kind: 'worksheet'; worksheetId: string; worksheetNameSnapshot?: string; sheetId?: string }
