import type { AddTabOptions } from '@/contract/topics'
import { DEEP_MATERIAL, QUOTE } from '../functions/functionCodes'
import { zuf } from '../zuf'

/**
 * Whatever the user opens may have to be looked up first. What he has asked for last is in front, and what he had asked
 * for before it opens behind, however late it comes. A view that he has opened for something newer since keeps that.
 */

/** The moment at which the user asked for something: a later one is greater. */
export type Jump = number

let newest: Jump = 0
let inFront: Jump = 0
const claimedBy: Partial<Record<string, Jump>> = {}

export const beginJump = (): Jump => ++newest
export const newestJump = () => newest

/** Puts what a jump has led to in front, unless something newer is there. Answers whether it has come there. */
export function bringToFront(jump: Jump) {
  const isNewer = jump >= inFront
  if (isNewer) inFront = jump
  return isNewer
}

/** The window of the tabs decides once more: the user may go to another one while the request is on its way. */
export function requestTab(tab: AddTabOptions, jump: Jump) {
  bringToFront(jump)
  return zuf.api.platform.publish('vyr/main/tab/create', { ...tab, jump })
}

let newestArticle = { url: '', jump: newest }

/** An article has a window of its own, which comes up a moment later. */
export const beginArticle = (url: string) => void (newestArticle = { url, jump: beginJump() })

/** Whether the user has asked for something since that belongs before an article; another one comes up by itself. */
export const isArticlePast = (url: string) =>
  url === newestArticle.url && newestArticle.jump < newest

/** The user goes to a tab that is there already. */
export const goToTab = () => void bringToFront(beginJump())

/** Keeps a view for what a jump shows in it, unless a newer one has it. Answers whether it is kept: older ones go without. */
export function claimView(code: string, jump: Jump) {
  const isNewer = jump >= (claimedBy[code] ?? 0)
  if (isNewer) claimedBy[code] = jump
  return isNewer
}

/** Whether a jump has led to the security in front. */
export const isSecurityInFront = (jump: Jump) =>
  inFront === jump && [QUOTE, DEEP_MATERIAL].some((code) => claimedBy[code] === jump)
