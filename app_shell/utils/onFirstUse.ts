import { untilLoaded } from './untilLoaded'

type Call = (...values: unknown[]) => unknown

/**
 * Stands in for a service whose code is loaded with the first call, so that a variant's service costs the other builds
 * nothing. It has the calls of `like`, in their order of calling; one that the loaded service lacks fails.
 */
export function onFirstUse<Service extends object>(
  like: Service,
  load: () => Promise<Partial<Service>>,
): Service {
  const loaded = untilLoaded(load)
  const standIn =
    (name: string): Call =>
    async (...values) => {
      const service = (await loaded()) as Record<string, Call | undefined>
      if (!service[name]) throw new Error(`This build does not offer ${name}`)
      return service[name](...values)
    }
  return Object.fromEntries(Object.keys(like).map((name) => [name, standIn(name)])) as Service
}
