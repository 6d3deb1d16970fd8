/** The built-in types: number, number of the type's arrays, name as the catalog has it. */
const BUILT_IN_TYPES = `
16 1000 boolean
17 1001 bytea
18 1002 "char"
19 1003 name
20 1016 bigint
21 1005 smallint
22 1006 int2vector
23 1007 integer
24 1008 regproc
25 1009 text
26 1028 oid
27 1010 tid
28 1011 xid
29 1012 cid
30 1013 oidvector
114 199 json
142 143 xml
600 1017 point
601 1018 lseg
602 1019 path
603 1020 box
604 1027 polygon
628 629 line
650 651 cidr
700 1021 real
701 1022 double precision
718 719 circle
774 775 macaddr8
790 791 money
829 1040 macaddr
869 1041 inet
1033 1034 aclitem
1042 1014 character
1043 1015 character varying
1082 1182 date
1083 1183 time without time zone
1114 1115 timestamp without time zone
1184 1185 timestamp with time zone
1186 1187 interval
1266 1270 time with time zone
1560 1561 bit
1562 1563 bit varying
1700 1231 numeric
1790 2201 refcursor
2202 2207 regprocedure
2203 2208 regoper
2204 2209 regoperator
2205 2210 regclass
2206 2211 regtype
2249 2287 record
2275 1263 cstring
2278 0 void
2950 2951 uuid
2970 2949 txid_snapshot
3220 3221 pg_lsn
3614 3643 tsvector
3615 3645 tsquery
3642 3644 gtsvector
3734 3735 regconfig
3769 3770 regdictionary
3802 3807 jsonb
3904 3905 int4range
3906 3907 numrange
3908 3909 tsrange
3910 3911 tstzrange
3912 3913 daterange
3926 3927 int8range
4072 4073 jsonpath
4089 4090 regnamespace
4096 4097 regrole
4191 4192 regcollation
4451 6150 int4multirange
4532 6151 nummultirange
4533 6152 tsmultirange
4534 6153 tstzmultirange
4535 6155 datemultirange
4536 6157 int8multirange
5038 5039 pg_snapshot
5069 271 xid8
6437 6442 oid8
6490 6491 regdatabase
`

/**
 * Built once, when the module loads. Without `trim`, the line breaks at both ends of the list
 * would yield empty lines, and with them entries under 0 and NaN.
 */
const names = new Map(
  BUILT_IN_TYPES.trim()
    .split('\n')
    .flatMap((line): [number, string][] => {
      // The name is all that follows the two numbers, because it may hold spaces: "701 1022 double
      // precision" gives 701 and 1022, and the remaining words are joined again.
      const [type, arrayType, ...words] = line.split(' ')
      const name = words.join(' ')
      // One line fills two entries: "23 1007 integer" maps 23 to "integer" and 1007 to
      // "integer[]". The 0 beside void makes an entry too, but `nameType` never looks up 0.
      return [
        [Number(type), name],
        [Number(arrayType), `${name}[]`],
      ]
    }),
)

/** The database's own types have numbers that aren't listed here. The catalog gives them all this name. */
const DEFINED_BY_USER = 'USER-DEFINED'

/**
 * A missing number or 0 gives "TEXT" without a lookup, while a number that isn't listed gives
 * "USER-DEFINED".
 */
export const nameType = (typeId: number | undefined): string =>
  typeId ? (names.get(typeId) ?? DEFINED_BY_USER) : 'TEXT'
