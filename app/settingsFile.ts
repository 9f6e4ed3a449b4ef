/*
 * Checks an installation's settings against a table of rules and lays them over the local back
 * end's values. The table has the shape of the settings: a leaf is a rule that tests a value, a
 * branch is a record that `lay` descends into. The first mistake ends the walk with an error, so
 * no settings are accepted in part.
 */
import { isRecord } from '@/contract/kinds'
import { type InstallationSettings, localSettings } from '@/contract/settings'

interface Kind {
  /** Follows "must be". */
  name: string
  fits(value: unknown): boolean
}

/** What each member of a record may be. */
interface Form {
  [member: string]: Kind | Form
}

const isText = (value: unknown) => typeof value === 'string'

const text: Kind = { name: 'a text', fits: isText }
const texts: Kind = {
  name: 'a list of texts',
  fits: (value) => Array.isArray(value) && value.every(isText),
}
const flag: Kind = { name: 'true or false', fits: (value) => typeof value === 'boolean' }
const key: Kind = {
  name: '16 ASCII characters',
  // From space to tilde is printable ASCII, where a character is one byte, so 16 characters are
  // also 16 bytes. A number of 16 digits fails, as it is no text.
  fits: (value) => isText(value) && /^[ -~]{16}$/.test(value as string),
}
const site: Kind = {
  name: 'like { "protocol": "https", "host": "terminal.example", "port": 443 }',
  fits: (value) =>
    isRecord(value) &&
    isText(value.host) &&
    /^https?:\/\/([^\s/:?#@]+|\[[\da-fA-F:.]+\]):\d+$/.test(
      `${value.protocol}://${value.host}:${value.port}`,
    ),
}

/**
 * `satisfies` makes it a type error to add a setting to the contract without giving it a rule
 * here.
 */
const form = {
  sites: { 2: site, 3: site, 4: site, 5: site },
  testSiteName: text,
  bodyKey: key,
  bodyVector: key,
  webDomains: texts,
  optionQuoteHost: text,
  cloudQuoteHost: text,
  fundDataHost: text,
  logUploadAddress: text,
  testAnalyticsAddress: text,
  testPageAddress: text,
  showDemoPage: flag,
  addInPrograms: texts,
  serviceContact: { unit: text, phone: text, mail: text },
  about: { holder: text, filingNumber: text, registry: text, site: text, app: text },
} satisfies Record<keyof InstallationSettings, Kind | Form>

/**
 * A setting that happened to be called `fits` would have a record as its rule, not a function, so
 * its branch would still be recognised.
 */
const isKind = (rule: Kind | Form): rule is Kind => typeof rule.fits === 'function'

/** Lays what a file says over the usual values. A mistake in it is an error that names it. */
function lay(own: unknown, usual: unknown, rule: Kind | Form, path = ''): unknown {
  const must = path ? `"${path}" must` : 'it must'
  if (isKind(rule)) {
    // A value under a rule replaces the usual one whole: lists and sites are not merged.
    if (rule.fits(own)) return own
    throw new Error(`${must} be ${rule.name}`)
  }
  if (!isRecord(own)) throw new Error(`${must} hold its settings in braces`)
  // A copy, so the shared usual values stay unchanged. Spreading undefined gives an empty record,
  // so a branch without usual values works too.
  const values: Record<string, unknown> = { ...(usual as object) }
  for (const [name, value] of Object.entries(own)) {
    const member = path ? `${path}.${name}` : name
    // Inherited names such as `toString` must not pass as settings, which the `in` operator would
    // allow.
    if (!Object.hasOwn(rule, name))
      throw new Error(`"${member}" is none of ${Object.keys(rule).join(', ')}`)
    // The path grows with each level: `4` within `sites` is reported as `sites.4`.
    values[name] = lay(value, values[name], rule[name]!, member)
  }
  return values
}

/** An installation's own settings over those that the local back end knows. */
export const completeSettings = (own: unknown) =>
  lay(own, localSettings, form) as InstallationSettings
