/*
 * Describes the syntax tree that the parser produces and the compiler walks. Type tells the
 * members of each union apart, so testing it narrows a node to its own fields. A new kind of
 * expression has to join ExpressionNode and get a case in the compiler, or it ends there as an
 * error.
 */
import type { ScriptPosition } from './scriptError'

export interface IdentifierNode {
  Type: 'Identifier'
  Name: string
  /**
   * Without a token, the compiler reports errors at the start of the script.
   */
  Token?: ScriptPosition
}

export interface LiteralNode {
  Type: 'Literal'
  Value: number | string
  /**
   * The compiler shares cells by this text, so two literals with different values must not have
   * the same Raw.
   */
  Raw: string
}

export interface BinaryNode {
  Type: 'BinaryExpression' | 'LogicalExpression'
  Operator: string
  Left: ExpressionNode
  Right: ExpressionNode
}

export interface UnaryNode {
  Type: 'UnaryExpression'
  Operator: string
  Argument: ExpressionNode
  Prefix: true
}

export interface AssignmentNode {
  Type: 'AssignmentExpression'
  /** ":" draws the output, ":=" keeps it as an intermediate value. */
  Operator: string
  Left: IdentifierNode
  Right: ExpressionNode
}

export interface CallNode {
  Type: 'CallExpression'
  Callee: IdentifierNode
  Arguments: ExpressionNode[]
}

export interface MemberNode {
  Type: 'MemberExpression'
  Computed: false
  Object: ExpressionNode
  Property: IdentifierNode
}

/** An output followed by the words that say how to draw it. */
export interface SequenceNode {
  Type: 'SequenceExpression'
  Expression: ExpressionNode[]
}

export type ExpressionNode =
  | IdentifierNode
  | LiteralNode
  | BinaryNode
  | UnaryNode
  | AssignmentNode
  | CallNode
  | MemberNode
  | SequenceNode

export type StatementNode =
  { Type: 'ExpressionStatement'; Expression: ExpressionNode } | { Type: 'EmptyStatement' }

export interface ProgramNode {
  Type: 'Program'
  Body: StatementNode[]
  SourceType: '公式脚本'
}
