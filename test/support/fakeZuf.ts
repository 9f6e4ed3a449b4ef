import type { Zuf } from '@/contract/zuf'

type Call = (...args: never[]) => unknown

/** What a test writes in the place of something real: `never` is whatever the real thing lacks. */
type PartOf<Part, Real> = {
  [Name in keyof Part]: Name extends keyof Real
    ? Part[Name] extends Call | readonly unknown[]
      ? Part[Name]
      : PartOf<Part[Name], NonNullable<Real[Name]>>
    : never
}

declare global {
  /**
   * Takes the `zuf` that a test has written by hand: one of its calls that is renamed fails there too. It is global
   * because modules are mocked before a test can import anything.
   */
  function fakeZuf<Part>(part: Part & PartOf<Part, Zuf>): Part
}

Object.assign(globalThis, { fakeZuf: (part: unknown) => part })
