/** Why something failed, for the log. Requests also fail with the reply of a server that refused. */
export const failureText = (reason: unknown) =>
  reason instanceof Error ? reason.message : JSON.stringify(reason)
