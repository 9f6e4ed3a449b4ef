import { recordsIn } from '@/contract/kinds'

/**
 * The records of the list that an answer is there for; null is an empty one. An answer without the list says nothing of
 * what there is: it counts as a failure, which the user sees and can try again. Lists that servers leave out where they
 * are empty take `recordsIn`.
 */
export function answeredRecords<T>(list: readonly T[] | null | undefined): T[] {
  if (list !== null && !Array.isArray(list)) throw new Error('The answer lacks its list')
  return recordsIn<T>(list)
}
