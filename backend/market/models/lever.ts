/** Where a price that is set by hand takes hold of a model: the sum of its jumps until a minute. */
export class Lever {
  readonly jumps: { from: number; amount: number }[] = []

  at(minute: number): number {
    let sum = 0
    for (let i = 0; i < this.jumps.length; i++) {
      const { from, amount } = this.jumps[i]!
      if (from <= minute) sum += amount
    }
    return sum
  }
}
