export const refuse = (what: string) => async (): Promise<never> => {
  throw new Error(`${what} is not available in a browser`)
}

/** The calls of a service that need a desktop. */
export const unavailable = <Name extends string>(service: string, ...names: Name[]) =>
  Object.fromEntries(names.map((name) => [name, refuse(`${service}.${name}`)])) as Record<
    Name,
    () => Promise<never>
  >
