/*
 * Turns the text of a script into a flat list of cells, the outputs to draw and the jobs that
 * fetch its data. The parser builds the tree with a builder that afterwards hands over the jobs;
 * statement and expression then walk that tree. Operands are compiled before the cell that uses
 * them, so an operand index points to an earlier cell and the cells can be evaluated in list
 * order. The maps of shared cells and defined names live for one compile call, while finished
 * scripts are cached by their text.
 */
import type { ColumnFunction } from '../functions/define'
import { operators, operatorSynonyms } from '../functions/arithmetic'
import { columnFunctions } from '../functions/library'
import { customFunctions } from './customNames'
import type { ScriptJob } from './dataJobs'
import { readDrawing, type Drawing } from './drawing'
import type { ExpressionNode, ProgramNode } from './nodes'
import { parseScript } from './parser'
import { ScriptError, type ScriptPosition } from './scriptError'
import { ScriptSyntaxBuilder } from './syntaxBuilder'

/** One value of a script: given, read from the chart, or computed from cells before it. */
export type Cell =
  | { type: 'constant'; value: number | string }
  | { type: 'name'; name: string; position: ScriptPosition }
  | { type: 'column'; name: string; compute: ColumnFunction; operands: number[] }
  | { type: 'call'; name: string; operands: number[]; position: ScriptPosition }

export interface ScriptOutput extends Drawing {
  Name: string
  /** Below 0 for an output without values. */
  cell: number
  /** The other edge of a band. */
  second?: number
  Colors?: string[]
  ColorAngle?: number
}

export interface CompiledScript {
  tree: ProgramNode
  /** The data to fetch before the script can run. */
  jobs: ScriptJob[]
  cells: Cell[]
  outputs: ScriptOutput[]
  /** The script adds up all bars that there are: its values hang on the first one. */
  sumsAll: boolean
}

const nowhere: ScriptPosition = { Index: 0, Line: 1 }

/** DRAWGBK('red','white',0): one or two colours, then the angle of the gradient. */
function backgroundOf(
  args: readonly ExpressionNode[],
): Pick<ScriptOutput, 'Colors' | 'ColorAngle'> {
  // Arguments are told apart by type, not by position: the strings become colours and the first
  // number the angle, 0 if there is none. Anything but a literal is dropped.
  const values = args.flatMap((node) => (node.Type === 'Literal' ? [node.Value] : []))
  return {
    Colors: values.filter((value) => typeof value === 'string'),
    ColorAngle: values.find((value) => typeof value === 'number') ?? 0,
  }
}

const compiled = new Map<string, CompiledScript>()

/** Every script is compiled once; its text is its identity. */
export function compileScript(source: string): CompiledScript {
  // Callers with the same text get the same object, so it must be treated as read-only. A script
  // that fails to compile is not stored and throws again on the next call.
  let script = compiled.get(source)
  if (!script) compiled.set(source, (script = compile(source)))
  return script
}

function compile(source: string): CompiledScript {
  const builder = new ScriptSyntaxBuilder()
  const tree = parseScript(source, builder)
  const cells: Cell[] = []
  const outputs: ScriptOutput[] = []
  /** What a name stands for from its statement on. Before that it is an argument or market data. */
  const defined = new Map<string, number>()
  // Maps the key of an expression to its cell: a literal's Raw text, a name after a colon, or a
  // function with its operand indices.
  const known = new Map<string, number>()

  /** Equal expressions share a cell. */
  function cell(key: string, make: () => Cell): number {
    let index = known.get(key)
    if (index === undefined) {
      index = cells.push(make()) - 1
      known.set(key, index)
    }
    return index
  }

  function column(name: string, compute: ColumnFunction, operands: number[]): number {
    // Operand indices identify the operands, since equal ones already share cells. In HHV(HIGH,9),
    // with HIGH in cell 0 and 9 in cell 1, the key is HHV(0,1); writing the call again finds the
    // same cell.
    return cell(`${name}(${operands})`, () => ({ type: 'column', name, compute, operands }))
  }

  function variable(name: string, position: ScriptPosition): number {
    return cell(`:${name}`, () => ({ type: 'name', name, position }))
  }

  function call(name: string, args: ExpressionNode[], position: ScriptPosition): number {
    const operands = args.map(expression)
    const compute = columnFunctions.get(name)
    // A host's function wins over a built-in one of the same name. Its cell gets no key, so two
    // equal calls stay two cells, and its argument count is not checked here.
    if (!compute || customFunctions.has(name))
      return cells.push({ type: 'call', name, operands, position }) - 1
    // Columns that a function reads by itself come before the written arguments. SAR(10,2,20) thus
    // has HIGH, LOW and three numbers, the five operands it takes. They are looked up with
    // variable, so a script's own output called HIGH does not replace them.
    const all = [...(compute.reads ?? []).map((own) => variable(own, position)), ...operands]
    if (all.length !== compute.takes.length)
      throw new ScriptError(`${name}() 参数个数错误`, position)
    return column(name, compute, all)
  }

  function expression(node: ExpressionNode): number {
    switch (node.Type) {
      case 'Literal':
        return cell(node.Raw, () => ({ type: 'constant', value: node.Value }))
      case 'Identifier':
        return defined.get(node.Name) ?? variable(node.Name, node.Token ?? nowhere)
      case 'BinaryExpression':
      case 'LogicalExpression': {
        // Synonyms are reduced to one name first, so that two spellings of an operator share a
        // cell.
        const name = operatorSynonyms[node.Operator] ?? node.Operator
        return column(name, operators[name]!, [expression(node.Left), expression(node.Right)])
      }
      case 'UnaryExpression':
        // The operator needs no test: the parser makes a unary node for minus and drops a leading
        // plus.
        return column('REVERSE', columnFunctions.get('REVERSE')!, [expression(node.Argument)])
      case 'CallExpression':
        return call(node.Callee.Name, node.Arguments, node.Callee.Token ?? nowhere)
      case 'MemberExpression':
        throw new ScriptError(`can't read ${node.Property.Name}`, node.Property.Token ?? nowhere)
      default:
        throw new ScriptError(`can't read ${node.Type}`, nowhere)
    }
  }

  function statement(node: ExpressionNode, words: string[]) {
    if (node.Type !== 'AssignmentExpression') return void expression(node)
    const { Name } = node.Left
    const { Right } = node
    const callee = Right.Type === 'CallExpression' ? Right.Callee.Name : ''
    // A function called directly can set the default kind, as SAR does with dots; the words of the
    // script override it. SAR(10,2,20)+1 is no direct call and starts as a line.
    const drawing = readDrawing(words, columnFunctions.get(callee)?.drawnAs)
    if (Right.Type === 'CallExpression' && callee === 'DRAWGBK') {
      // A background has no values, so its arguments never become cells and its name is not
      // defined for later statements.
      outputs.push({ Name, cell: -1, kind: 'background', ...backgroundOf(Right.Arguments) })
      return
    }
    if (Right.Type === 'CallExpression' && callee === 'DRAWBAND') {
      const [first, second] = Right.Arguments.map(expression)
      outputs.push({ ...drawing, Name, kind: 'band', cell: first!, second })
      return
    }
    const index = expression(Right)
    // Set after the right side is compiled, so in X:=X+1 the X on the right still means the
    // earlier value. Outputs already pushed keep their cell when a name is defined again.
    defined.set(Name, index)
    if (node.Operator === ':') outputs.push({ ...drawing, Name, cell: index })
  }

  for (const node of tree.Body) {
    if (node.Type === 'EmptyStatement') continue
    const { Expression } = node
    if (Expression.Type !== 'SequenceExpression') statement(Expression, [])
    else {
      const [first, ...words] = Expression.Expression
      statement(
        first!,
        words.map((word) => (word.Type === 'Identifier' ? word.Name : '')),
      )
    }
  }
  // The length is the last operand of SUM and must be a constant cell of 0. SUM(VOL,0) counts, and
  // so does SUM(VOL,N) after N:=0; a length known only when the script runs does not.
  const sumsAll = cells.some((cell) => {
    const length = cell.type === 'column' && cell.name === 'SUM' && cells[cell.operands.at(-1)!]
    return length && length.type === 'constant' && length.value === 0
  })
  return { tree, jobs: builder.GetDataJobList(), cells, outputs, sumsAll }
}
