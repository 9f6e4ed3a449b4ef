const env: Record<string, string | undefined> = import.meta.env

/** What a build says of itself and of those who stand behind it. */
export const edition = {
  /** Told to usage analytics. */
  label: env.VITE_EDITION ?? 'Devuzud',
  /** Takes usage analytics when the server list names no collector; without it nothing is sent. */
  collector: env.VITE_COLLECTOR ?? '',

  /** Under the sign-in page of a web build. */
  holder: env.VITE_RIGHTS_HOLDER ?? 'Devuzud',
  registration: env.VITE_REGISTRATION ?? '',
  publicRegistration: env.VITE_PUBLIC_REGISTRATION ?? '',
  registryAddress: env.VITE_REGISTRY_ADDRESS ?? '',
}
