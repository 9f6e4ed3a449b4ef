import { authorities, functionByCode } from './authorities'

/**
 * Users may open functions whose content they have not paid for. An empty list means that they may see everything;
 * what is no function of theirs needs no right.
 */
export function maySeeContent(functionCode: string | undefined): boolean {
  const { functionCodes4ContentRights: seen = [] } = authorities.value
  if (!functionCode || !seen.length || seen.includes(functionCode)) return true
  return !functionByCode(functionCode)
}
