import type { SqlDialect } from '@/shared/data/sqlDialect'

const MOST_TEXTS = 5_000

/** Judges each text only once, because the lists of findings are rebuilt whenever an item changes. */
export const judgeTextOnce = <Finding>(judge: (sql: string, dialect: SqlDialect) => Finding) => {
  const findings = new Map<string, Finding>()
  return (sql: string, dialect: SqlDialect): Finding => {
    const key = `${dialect} ${sql}`
    const known = findings.get(key)
    if (known !== undefined) return known
    if (findings.size >= MOST_TEXTS) findings.clear()
    const finding = judge(sql, dialect)
    findings.set(key, finding)
    return finding
  }
}
