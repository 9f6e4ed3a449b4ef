/** The code of a token that has expired. */
const OLD_TOKEN = 2

/** The service has answered that it will not: nothing is on its way any more. */
export class Refusal extends Error {
  /** Whoever asks again has a new token by then. */
  readonly isForOldToken: boolean

  constructor(what: string, errorCode?: number) {
    super(what)
    this.isForOldToken = errorCode === OLD_TOKEN
  }
}
