/*
 * Parses a script by recursive descent over an array of tokens. Control runs from statement
 * through assignment, expression, unary and members down to primary, and these functions share one
 * position that moves only forward. Most nodes are made by the builder passed in, which lets the
 * caller collect more from it afterwards. The first token that does not fit throws a ScriptError;
 * there is no recovery.
 */
import type { ExpressionNode, IdentifierNode, ProgramNode, StatementNode } from './nodes'
import { ScriptError, scriptMessages } from './scriptError'
import { ScriptSyntaxBuilder } from './syntaxBuilder'
import { tokenize, TokenKind, type ScriptToken } from './tokens'

/** Binary operators by how strongly they bind. */
const precedence: Record<string, number> = {
  '||': 1, OR: 1,
  '&&': 2, AND: 2,
  '=': 3, '==': 3, '<>': 3, '!=': 3, '<': 3, '<=': 3, '>': 3, '>=': 3,
  '+': 4, '-': 4,
  '*': 5, '/': 5, '%': 5,
} // prettier-ignore

export function parseScript(source: string, builder = new ScriptSyntaxBuilder()): ProgramNode {
  const tokens = tokenize(source)
  let position = 0
  // Looking past the end yields the last token, the end mark, so callers can look ahead without a
  // bounds check.
  const peek = (ahead = 0) => tokens[Math.min(position + ahead, tokens.length - 1)]!
  const next = () => tokens[position++]!

  function fail(token: ScriptToken): never {
    throw new ScriptError(scriptMessages.unexpectedToken.replace('%0', token.raw), token)
  }

  // Moves on only when the token matches. The kind is tested too, so text in quotes is not
  // mistaken for punctuation.
  function takes(text: string): boolean {
    const { kind, raw } = peek()
    if (kind !== TokenKind.Punctuator || raw !== text) return false
    position++
    return true
  }

  function expect(text: string) {
    if (!takes(text)) fail(peek())
  }

  const isAssignment = (token: ScriptToken) => token.raw === ':' || token.raw === ':='

  function statement(): StatementNode {
    if (takes(';')) return builder.EmptyStatement()
    // Only the first item may be an assignment; the words for drawing after the commas are parsed
    // as ordinary expressions.
    const list = [assignment()]
    while (takes(',')) list.push(expression(0))
    endOfStatement()
    return builder.ExpressionStatement(
      list.length > 1 ? builder.SequenceExpression(list) : list[0]!,
    )
  }

  /** A semicolon, the end of the line or the name of the next output ends a statement. */
  function endOfStatement() {
    if (takes(';')) return
    const token = peek()
    // The line is compared with that of the last token consumed. In "A:1 B:2" the colon after B
    // starts a new statement on the same line, whereas "A:1 B" fails at B.
    const isNewLine = token.Line > tokens[position - 1]!.Line
    if (token.kind !== TokenKind.End && !isNewLine && !isAssignment(peek(1))) fail(token)
  }

  function assignment(): ExpressionNode {
    const token = peek()
    if (token.kind !== TokenKind.Identifier || !isAssignment(peek(1))) {
      const value = expression(0)
      // Catches a target that is not a single name, as in A+1:5, and reports it at the start of
      // that expression.
      if (isAssignment(peek())) throw new ScriptError(scriptMessages.invalidTarget, token)
      return value
    }
    position++
    const operator = next().raw
    const target: IdentifierNode = { Type: 'Identifier', Name: token.text, Token: token }
    return builder.AssignmentExpression(operator, target, expression(0))
  }

  // Takes operators that bind more strongly than weakest. In 1-2-3 the right side is read with 4,
  // stops at the second minus, and gives (1-2)-3; in 1+2*3 the 5 of the product exceeds 4, so 2*3
  // is grouped first.
  function expression(weakest: number): ExpressionNode {
    let left = unary()
    for (;;) {
      const operator = peek()
      // A string is excluded because its text could spell an operator such as OR.
      const strength = operator.kind === TokenKind.String ? undefined : precedence[operator.text]
      if (strength === undefined || strength <= weakest) return left
      position++
      left = builder.BinaryExpression(operator.text, left, expression(strength))
    }
  }

  function unary(): ExpressionNode {
    // A sign binds more tightly than a binary operator, so -A*B is (-A)*B, and signs can be
    // repeated.
    if (takes('-')) return builder.UnaryExpression('-', unary())
    if (takes('+')) return unary()
    return members(primary())
  }

  function members(object: ExpressionNode): ExpressionNode {
    while (takes('.')) {
      const name = next()
      if (name.kind !== TokenKind.Identifier) fail(name)
      const property: IdentifierNode = { Type: 'Identifier', Name: name.text, Token: name }
      object = builder.StaticMemberExpression(object, property)
    }
    return object
  }

  function primary(): ExpressionNode {
    // Parentheses leave no node; the shape of the tree keeps the grouping.
    if (takes('(')) {
      const inner = expression(0)
      expect(')')
      return inner
    }
    const token = next()
    if (token.kind === TokenKind.Numeric) return builder.Literal(Number(token.text), token.raw)
    if (token.kind === TokenKind.String) return builder.Literal(token.text, token.raw)
    if (token.kind !== TokenKind.Identifier) fail(token)
    if (!takes('(')) return builder.Identifier(token.text, token)
    const callee: IdentifierNode = { Type: 'Identifier', Name: token.text, Token: token }
    return builder.CallExpression(callee, callArguments(), token)
  }

  function callArguments(): ExpressionNode[] {
    const list: ExpressionNode[] = []
    if (takes(')')) return list
    // After a comma another argument is required, so a trailing comma fails at the closing
    // parenthesis.
    do list.push(expression(0))
    while (takes(','))
    expect(')')
    return list
  }

  const body: StatementNode[] = []
  // A statement consumes at least one token or throws, so this loop comes to an end.
  while (peek().kind !== TokenKind.End) body.push(statement())
  return builder.Script(body)
}
