import { parseOptions } from './options'

/** Ends the process with one line: only its user can mend an unknown option, or a port that is taken. */
export function refuse(error: Error): never {
  console.error(error.message)
  process.exit(1)
}

/** The options that this process was given. */
export function givenOptions() {
  try {
    return parseOptions(process.argv.slice(2))
  } catch (error) {
    return refuse(error as Error)
  }
}
