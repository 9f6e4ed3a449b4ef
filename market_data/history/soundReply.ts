import { isRecord } from '@/contract/kinds'

/** Quote servers report some errors without the code that marks a failure. */
interface HiddenError {
  error?: string
  error_description?: string
  error_no?: string | number
}

/**
 * "No answer" must never look like "no bars": a chart would draw a hole as a line. `table`: the member of the data that
 * the answer is there for.
 */
export function requireData<Reply extends { data?: unknown }>(reply: Reply, table?: string): Reply {
  const { error, error_description, error_no } = reply as HiddenError
  const isThere = isRecord(reply.data) && (!table || isRecord(reply.data[table]))
  if (!error && !error_no && isThere) return reply
  throw new Error(
    `User failed to get Kline Data：error:${error},error_description:${error_description},error_no:${error_no}。`,
  )
}
