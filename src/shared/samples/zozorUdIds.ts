export const ZOZORUD_PACK_ID = 'zozorud'

export const ZOZORUD_CONNECTION_ID = 'sample-salesdb-sqlite'
export const ZOZORUD_EXCEL_CONNECTION_ID = 'sample-q4-targets-excel'
export const ZOZORUD_CSV_CONNECTION_ID = 'sample-regions-csv'
