/*
 * Hands on the version that package.json states.
 */
import description from '@/package.json'

export const applicationVersion = description.version
