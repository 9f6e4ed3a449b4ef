import { execFile, spawn } from 'node:child_process'

/** Runs a program of the system with a fixed list of arguments: never through a command line. */
export const run = (program: string, args: string[], environment: Record<string, string> = {}) =>
  new Promise<{ code: number; output: string }>((resolve, reject) => {
    execFile(
      program,
      args,
      { env: { ...process.env, ...environment }, maxBuffer: 2 ** 24 },
      (error, output) => {
        if (typeof error?.code === 'string') reject(error)
        else resolve({ code: error ? Number(error.code ?? 1) : 0, output })
      },
    )
  })

/** Starts a program that goes on by itself. */
export const start = (program: string, args: string[]) =>
  new Promise<void>((resolve, reject) => {
    const child = spawn(program, args, { detached: true, stdio: 'ignore' })
    child.once('error', reject)
    child.once('spawn', () => {
      child.unref()
      resolve()
    })
  })
