const FIRST_WAIT = 2_000

let running: symbol | undefined

const answers = (address: string) =>
  fetch(address, { method: 'HEAD', signal: AbortSignal.timeout(10_000) }).then(
    () => true,
    () => false,
  )

/** Asks the target again and again, each time after twice the wait, until it answers once. */
export async function startNetCheck(target = 'http://www.example.com', callback: () => void) {
  const own = (running = Symbol(target))
  const address = /^[a-z]+:\/\//i.test(target) ? target : `http://${target}`
  for (let wait = FIRST_WAIT; ; wait *= 2) {
    const reached = await answers(address)
    if (running !== own) return
    if (reached) {
      running = undefined
      return callback()
    }
    await new Promise((resolve) => setTimeout(resolve, wait))
    if (running !== own) return
  }
}

export const stopNetCheck = () => void (running = undefined)
