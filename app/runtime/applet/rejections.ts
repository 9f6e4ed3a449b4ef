type Report = (error: unknown) => void

/** Who hears of a context's rejections, by its `Promise`. */
const reports = new Map<PromiseConstructor, Report>()

function hear(error: unknown, promise: Promise<unknown>) {
  const [, report] = [...reports].find(([Own]) => promise instanceof Own) ?? []
  // A rejection of no context goes the way that it would without a listener.
  if (!report) throw error
  report(error)
}

/** Hears the promises of one context that fail with nobody waiting. Answers how to stop. */
export function followRejections(Own: PromiseConstructor, report: Report) {
  if (!reports.size) process.on('unhandledRejection', hear)
  reports.set(Own, report)
  return () => {
    reports.delete(Own)
    if (!reports.size) process.off('unhandledRejection', hear)
  }
}
