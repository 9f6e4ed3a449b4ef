/** A position in a script: the offset of the first character and its line, counted from 1. */
export interface ScriptPosition {
  Index: number
  Line: number
}

/** What is wrong with a script, and where. */
export class ScriptError extends Error {
  constructor(
    message: string,
    readonly position: ScriptPosition,
  ) {
    super(message)
    this.name = 'ScriptError'
  }
}

export const scriptMessages = {
  escapedKeyword: 'Keyword must not contain escaped characters',
  invalidTarget: 'Invalid left-hand side in assignment',
  unexpectedToken: 'Unexpected token %0',
  illegalToken: 'Unexpected token ILLEGAL',
}
