/** Takes the place of `shell/requests/own.ts` in `npm run dev`: pages come from the server at `DEVUZUD_PAGES`. */
import { extname } from 'node:path'
import { REQUESTS } from '@/app/runtime/bridge/protocol'
import { ownFolder } from '@/shell/requests/address'
import { createAnswers as createBuiltAnswers } from '@/shell/requests/own'

/** A page needs no ending, as in the folder of the built ones. */
const fileOf = (pathname: string) =>
  extname(pathname) || pathname.startsWith('/@') ? pathname : `${pathname.replace(/\/$/, '')}.html`

async function answerServed({ pathname, search }: URL) {
  const answer = await fetch(process.env.DEVUZUD_PAGES + fileOf(pathname) + search)
  if (!answer.ok) return
  const type = answer.headers.get('Content-Type') ?? ''
  const body = new Uint8Array(await answer.arrayBuffer())
  return { status: 200, headers: { 'Content-Type': type }, body }
}

export const createAnswers: typeof createBuiltAnswers = (options) => {
  const answerBuilt = createBuiltAnswers(options)
  return async (address, body, window) => {
    const isServed = ownFolder(address) === 'dist' && !address.pathname.startsWith(REQUESTS)
    // Only a build makes the scripts that no page names.
    return (isServed && (await answerServed(address))) || answerBuilt(address, body, window)
  }
}
