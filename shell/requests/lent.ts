import { randomUUID } from 'node:crypto'
import type { SchemeAnswer } from '../types'
import { answerFile, notFound } from './files'

/** Another site than the application's own, so that a frame which shows a page from here is a guest. */
const DOMAIN = '.zuf-guest.localhost'

export const lentRequests = `http://*${DOMAIN}/*`

/** The lent folders by the origin under which each is served. */
const folders = new Map<string, string>()

/** Serves the files of a folder, and none outside it, to the pages that are told its address: nobody can guess it. */
export function lendFolder(folder: string) {
  const [origin = `http://${randomUUID()}${DOMAIN}`] =
    [...folders].find(([, lent]) => lent === folder) ?? []
  folders.set(origin, folder)
  return origin
}

export const isLent = (address: string) =>
  URL.canParse(address) && folders.has(new URL(address).origin)

export function answerLent({ origin, pathname }: URL): SchemeAnswer {
  const folder = folders.get(origin)
  return folder ? answerFile(folder, '', pathname) : notFound
}
