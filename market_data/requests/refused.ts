/** The servers keep these data from this user: asking again does not help. */
export class Refused extends Error {
  readonly code = 401

  constructor() {
    super('The account has no rights to these data')
  }
}

/** Knows a refusal also by the reply itself, with which plain requests reject. */
export const isRefusal = (reason: unknown) => (reason as { code?: unknown } | null)?.code === 401

export type Failure = 'failed' | 'refused'
export const failureOf = (reason: unknown): Failure => (isRefusal(reason) ? 'refused' : 'failed')

/** For the `catch` of a request: names a refusal and passes everything else on. */
export function nameRefusal(reason: unknown): never {
  throw isRefusal(reason) ? new Refused() : reason
}
