import { createComponentQuoteTables } from '@/dictionaries/library/componentQuoteTables'
import { host } from './host'

/** The widgets' own dictionaries. The gallery shows how they differ from those that screens read. */
export const componentQuoteTables = createComponentQuoteTables((security) =>
  host.isWatched(security),
)
