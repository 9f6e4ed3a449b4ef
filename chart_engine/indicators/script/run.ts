import type { Column, ScriptValue } from '../functions/define'
import type { Cell, CompiledScript } from './compile'
import { ScriptError, type ScriptPosition } from './scriptError'

/** What a script reads of the chart that it runs on. */
export interface ScriptHost {
  /** An argument, a column of the bars or a custom variable; undefined for an unknown name. */
  ReadName(name: string): ScriptValue | undefined
  /** A function that needs more than its arguments; undefined for an unknown name. */
  CallFunction(name: string, args: ScriptValue[], position: ScriptPosition): ScriptValue | undefined
}

type ColumnCell = Extract<Cell, { type: 'column' }>

/**
 * The values of one script on one chart. They are kept between runs: after a live tick only the
 * newest positions are computed again.
 */
export class ScriptRun {
  private readonly values: ScriptValue[] = []
  private readonly buffers: Column[] = []
  private readonly constants = new Map<number, Column>()
  private capacity = 0

  constructor(private readonly script: CompiledScript) {}

  /** Computes everything over `length` bars, of which those before `from` are as in the last run. */
  Execute(host: ScriptHost, length: number, from: number) {
    if (length > this.capacity) this.grow(length)
    let start = from
    this.script.cells.forEach((cell, index) => {
      const value =
        cell.type === 'column' ? this.target(cell, index) : read(cell, host, this.values)
      // Whatever follows a value that is not the one of the last run is computed anew.
      if (!Object.is(value, this.values[index])) start = 0
      this.values[index] = value
      if (cell.type === 'column' && value instanceof Float64Array)
        start = Math.min(start, this.fill(cell, value, start, length))
    })
  }

  /** A cell's values; a single number stands at every position. No cell has none. */
  Column(cell: number): Column {
    return this.toColumn(this.values[cell] ?? NaN) ?? this.toColumn(NaN)!
  }

  private grow(length: number) {
    this.capacity = Math.ceil(length * 1.25) + 16
    this.buffers.length = 0
    this.constants.clear()
  }

  /** Where a cell's result goes: into its own column, or into a number when it has only numbers. */
  private target({ compute, operands }: ColumnCell, index: number): Column | number {
    const numbers = operands.map((operand) => this.values[operand])
    if (!compute.pointwise || !numbers.every((value) => typeof value === 'number'))
      return (this.buffers[index] ??= new Float64Array(this.capacity))
    const result = new Float64Array(1)
    const args = numbers.map((value) => Float64Array.of(value))
    compute.fill(result, 0, 1, ...args)
    return result[0]!
  }

  private fill({ compute, operands }: ColumnCell, out: Column, from: number, end: number): number {
    const args: (Column | number)[] = []
    for (const [position, operand] of operands.entries()) {
      const arg = this.convert(compute.takes[position]!, this.values[operand]!)
      if (arg === null) {
        out.fill(NaN, from, end)
        return from
      }
      args.push(arg)
    }
    return compute.fill(out, from, end, ...args) ?? from
  }

  /** The operand as the function takes it; null for one that it cannot take. */
  private convert(takes: string, value: ScriptValue): Column | number | null {
    if (takes === 'n') return typeof value === 'number' ? Math.trunc(value) : null
    return takes === 's' && typeof value === 'number' ? null : this.toColumn(value)
  }

  private toColumn(value: ScriptValue): Column | null {
    if (value instanceof Float64Array) return value
    if (typeof value !== 'number') return null
    let column = this.constants.get(value)
    if (!column) {
      column = new Float64Array(this.capacity).fill(value)
      this.constants.set(value, column)
    }
    return column
  }
}

function read(cell: Exclude<Cell, ColumnCell>, host: ScriptHost, values: ScriptValue[]) {
  if (cell.type === 'constant') return cell.value
  const value =
    cell.type === 'name'
      ? host.ReadName(cell.name)
      : host.CallFunction(
          cell.name,
          cell.operands.map((operand) => values[operand]!),
          cell.position,
        )
  if (value === undefined) throw new ScriptError(`can't read ${cell.name}`, cell.position)
  return value
}
