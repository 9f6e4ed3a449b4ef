/*
 * Cuts a script into tokens, each with its offset and line. From the current offset the patterns
 * are tried in turn, and the matched text moves offset and line forward. The list closes with an
 * End token, so a parser can look ahead without checking the length.
 */
import { ScriptError, scriptMessages, type ScriptPosition } from './scriptError'

export const TokenKind = {
  Boolean: 1,
  End: 2,
  Identifier: 3,
  Keyword: 4,
  Null: 5,
  Numeric: 6,
  Punctuator: 7,
  String: 8,
  RegularExpression: 9,
  Template: 10,
} as const

export type TokenKind = (typeof TokenKind)[keyof typeof TokenKind]

export interface ScriptToken extends ScriptPosition {
  kind: TokenKind
  /** A text without its quotes; a name without escapes. */
  text: string
  /** The token as it stands in the script. */
  raw: string
}

/**
 * Case matters: `and` is an ordinary name.
 */
const keywords = new Set(['AND', 'OR'])

/** Tried in this order at every position; blanks and comments make no token. */
const patterns: [TokenKind | null, RegExp][] = [
  [null, /\s+|\{[^}]*\}|\/\/[^\n]*/y],
  [TokenKind.Numeric, /(?:\d+\.?\d*|\.\d+)(?:[eE][+-]?\d+)?/y],
  [TokenKind.String, /'[^'\n]*'|"[^"\n]*"/y],
  [TokenKind.Identifier, /(?:[\p{L}_$]|\\u[\da-fA-F]{4})(?:[\p{L}\p{N}_$]|\\u[\da-fA-F]{4})*/uy],
  [TokenKind.Punctuator, /:=|<=|>=|<>|!=|==|&&|\|\||[-+*/%<>=:;,.()]/y],
]

export function tokenize(source: string): ScriptToken[] {
  const tokens: ScriptToken[] = []
  let index = 0
  let line = 1
  while (index < source.length) {
    const [kind, raw] = match(source, index, line)
    if (kind !== null) tokens.push(makeToken(kind, raw, { Index: index, Line: line }))
    // Counted after the token is made, so a token carries the line on which it starts; a comment
    // over two lines moves only what follows.
    line += raw.split('\n').length - 1
    index += raw.length
  }
  // Stands one past the last character.
  tokens.push({ kind: TokenKind.End, text: '<end>', raw: '<end>', Index: index, Line: line })
  return tokens
}

function match(source: string, index: number, line: number): [TokenKind | null, string] {
  for (const [kind, pattern] of patterns) {
    // The sticky patterns are shared and remember where they stopped, so each try must set its
    // start.
    pattern.lastIndex = index
    const found = pattern.exec(source)
    // The first match counts, not the longest: `//` is a comment before `/` can divide, and `:=`
    // stands before `:`.
    if (found) return [kind, found[0]]
  }
  // An unclosed quote ends here too.
  throw new ScriptError(scriptMessages.illegalToken, { Index: index, Line: line })
}

function makeToken(kind: TokenKind, raw: string, position: ScriptPosition): ScriptToken {
  if (kind === TokenKind.String) return { kind, raw, text: raw.slice(1, -1), ...position }
  if (kind !== TokenKind.Identifier) return { kind, raw, text: raw, ...position }
  const text = raw.replace(/\\u(....)/g, (_, code: string) =>
    String.fromCharCode(parseInt(code, 16)),
  )
  if (!keywords.has(text)) return { kind, raw, text, ...position }
  if (text !== raw) throw new ScriptError(scriptMessages.escapedKeyword, position)
  return { kind: TokenKind.Keyword, raw, text, ...position }
}
