import type { Security } from './security'

/** Below a price, the smallest change that an exchange allows; both as whole numbers of the very smallest. */
export interface Step {
  below: number
  step: number
}

export const stepAt = ({ kind: { steps } }: Security, price: number) =>
  steps ? steps.find(({ below }) => price < below)!.step : 1

/** The nearest price at which there can be a deal. */
export function onStep(security: Security, price: number): number {
  const step = stepAt(security, price)
  return step === 1 ? price : Math.round(price / step) * step
}
