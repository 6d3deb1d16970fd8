/*
 * Writes the prompts for a chat turn and takes the model's reply apart. The two sides depend on
 * each other: the system prompt asks for one fenced block tagged sql, and the parser looks for
 * such a block. The prompt also refers to the "Active query window", the heading under which the
 * user message carries the editor's SQL.
 */
import type { AiChatRequest } from '@/shared/ai/aiChat'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { Turn } from './providerApis'

const HISTORY_TURNS = 8

export const buildSystemPrompt = (dialect: SqlDialect, schemaDdl: string): string =>
  [
    `You are a precise SQL assistant for the "${dialect}" dialect.`,
    "You see only the schema metadata below and any active SQL query or error from the user's editor. You see no table row data.",
    'Rules:',
    '1. Use only the tables and columns present in the schema metadata. Check exact column names and schema prefixes.',
    '2. When SQL of the "Active query window" is attached to the message, work on it directly: the user may call it "this query" or "my query", or ask to convert it or fix the error, without pasting it again.',
    '3. When converting MS Access SQL or another dialect into the target dialect, map Access linked-table names of the form dbo_TableName to the real schema-qualified names in the metadata, and replace Access-only syntax (First() and Last(), & as string concatenation, string literals in double quotes, #date# literals, IIf(), Nz(), parenthesized JOIN chains) with valid, idiomatic SQL of the target dialect.',
    '4. Give a brief, clear explanation followed by a single fenced code block tagged sql.',
    '5. Prefer safe read-only SELECT queries unless the user explicitly asks for data or schema changes.',
    '',
    'Schema Metadata:',
    schemaDdl,
  ].join('\n')

export const buildUserMessages = (request: AiChatRequest): Turn[] => {
  // Blank SQL or a blank error becomes an empty string, which the filter below removes together
  // with its heading.
  const sql = request.currentSql?.trim()
  const title = request.currentSqlTitle?.trim() || 'current SQL in editor'
  const error = request.currentSqlError?.trim()
  const paragraphs = [
    request.prompt.trim(),
    sql && `Active query window (${title}):\n\`\`\`sql\n${sql}\n\`\`\``,
    error && `Latest SQL execution error from the database:\n${error}`,
  ]
  const recent = request.history.slice(-HISTORY_TURNS)
  // Some providers refuse a conversation that begins with an answer.
  const first = recent.findIndex(({ role }) => role === 'user')
  // Only role and content are passed on, without ids or timestamps. If the recent turns hold no
  // question, the history is left out altogether.
  return [
    ...(first < 0 ? [] : recent.slice(first)).map(({ role, content }) => ({ role, content })),
    { role: 'user', content: paragraphs.filter(Boolean).join('\n\n') },
  ]
}

/** Matches blocks of every language, so that the fence that closes one never opens another. */
const FENCED_BLOCK = /```([\s\S]*?)```/g
/**
 * The tag is optional, but a line break must follow, so "```SELECT 1```" is no draft. The class
 * before the line break also takes in the carriage return of Windows line endings.
 */
const SQL_OPENING = /^(?:sql|tsql|postgresql|postgres|mysql|sqlite|oracle|duckdb)?[^\S\n]*\n/i

/** Some local models think aloud first. A statement that they weigh there is not their answer. */
export const withoutThoughts = (reply: string): string => reply.replace(/^\s*<think>[\s\S]*?<\/think>/, '')

export const parseAssistantResponse = (reply: string): { explanation: string; sqlDraft?: string } => {
  for (const { 0: block, 1: inside = '', index } of reply.matchAll(FENCED_BLOCK)) {
    // A block in another language, such as a plan tagged text, is passed over and stays in the
    // explanation.
    if (!SQL_OPENING.test(inside)) continue
    const sqlDraft = inside.replace(SQL_OPENING, '').trim()
    // The explanation is whatever surrounds the chosen block, so text on both sides is kept, and
    // so are any later blocks.
    const around = (reply.slice(0, index) + reply.slice(index + block.length)).trim()
    return {
      explanation: around || 'Generated SQL query based on your schema.',
      ...(sqlDraft && { sqlDraft }),
    }
  }
  // A reply cut off before its closing fence ends up here. The half statement is shown as text and
  // never offered as a draft.
  return { explanation: reply.trim() || 'No response returned by the model.' }
}
