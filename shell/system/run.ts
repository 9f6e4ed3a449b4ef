import { execFile, spawn } from 'node:child_process'

export interface RunOptions {
  /** Ends the program. */
  signal?: AbortSignal
  env?: Record<string, string>
  onStart?(pid: number): void
}

/** Runs a program of the system with a fixed list of arguments: never through a command line. */
export const run = (program: string, args: string[], { signal, env, onStart }: RunOptions = {}) =>
  new Promise<{ code: number; output: string }>((resolve, reject) => {
    const child = execFile(
      program,
      args,
      { signal, env: { ...process.env, ...env }, maxBuffer: 2 ** 24 },
      (error, output) => {
        if (typeof error?.code === 'string') reject(error)
        else resolve({ code: error ? Number(error.code ?? 1) : 0, output })
      },
    )
    if (child.pid) onStart?.(child.pid)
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
