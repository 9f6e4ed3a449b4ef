import type { DataBrowserReply } from '@/contract/server'

/**
 * Some queries of the data browser tell by `success` that they ran, others by `code`: callers find both. Rows that are
 * null are none; where they are left out, there is no answer.
 */
export function soundReport(reply: DataBrowserReply): DataBrowserReply {
  reply.success = String(reply.success ?? '') || '1'
  reply.code = String(reply.code ?? '') || (reply.success === '1' ? '200' : '')
  // Some queries answer a list of named tables.
  for (const table of [reply.data].flat()) if (table?.rows === null) table.rows = []
  return reply
}
