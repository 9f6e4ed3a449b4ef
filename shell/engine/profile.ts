import { createHash } from 'node:crypto'
import {
  accessSync,
  constants,
  existsSync,
  mkdirSync,
  readFileSync,
  rm,
  rmSync,
  statfsSync,
  writeFileSync,
} from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { dirname, join, relative, resolve } from 'node:path'
import type { Bounds } from '@/contract/window'
import { BLANK_HOST } from '../requests/address'
import { snapOf } from './find'

const ALLOW = { setting: 1 }
const OWN_PAGES = { '[*.]zuf.localhost,*': ALLOW }

/** Preferences by their paths. Nothing of a browser may show, and it keeps nothing of what the user types. */
const preferences = (cookieHosts: string[]) => ({
  credentials_enable_service: false,
  'profile.password_manager_enabled': false,
  // The engine would send what it makes of each password to a service elsewhere.
  'profile.password_manager_leak_detection': false,
  // The spelling checker would fetch its dictionaries, unless it is off and has no language.
  'browser.enable_spellchecking': false,
  'spellcheck.dictionaries': [],
  'spellcheck.dictionary': '',
  'autofill.profile_enabled': false,
  'autofill.credit_card_enabled': false,
  'translate.enabled': false,
  'browser.custom_chrome_frame': false,
  'download_bubble.partial_view_enabled': false,
  // Every window has a zoom of its own.
  'partition.default_zoom_level': {},
  'partition.per_host_zoom_levels': {},
  // Servers may stand on this computer or in its network. An engine that always checks would ask the user.
  'profile.content_settings.exceptions.loopback_network': OWN_PAGES,
  'profile.content_settings.exceptions.local_network': OWN_PAGES,
  // A guest is a frame of another site. It gets the cookies that allow for this, and on these hosts all of them.
  'profile.cookie_controls_mode': 0,
  'profile.content_settings.exceptions.legacy_cookie_access': Object.fromEntries(
    cookieHosts.map((host) => [`${host.replace(/^\./, '[*.]')},*`, ALLOW]),
  ),
})

type Tree = Record<string, unknown>

function read(file: string): Tree {
  try {
    return { ...(JSON.parse(readFileSync(file, 'utf8')) as Tree) }
  } catch {
    return {}
  }
}

const boundsFile = (profile: string) => join(profile, 'first-window.json')

/** A small window in the middle of the usual screen, for the first start. The engine's own would nearly fill it. */
const USUAL_BOUNDS: Bounds = { x: 560, y: 300, width: 800, height: 480 }

/** The engine opens the first window before the application tells how large it is: the next start knows. */
export const rememberBounds = (profile: string, bounds: Bounds) =>
  writeFile(boundsFile(profile), JSON.stringify(bounds)).catch(() => undefined)

export const knowsBounds = (profile: string) => existsSync(boundsFile(profile))

/** The engine has a record of its own, but looks for it under another name than it writes where a host has dots. */
function firstBounds(profile: string) {
  const { x, y, width, height } = { ...USUAL_BOUNDS, ...read(boundsFile(profile)) }
  const placement = { left: x, top: y, right: x + width, bottom: y + height, maximized: false }
  return { [`${BLANK_HOST}_/`]: placement }
}

/** Folders that keep the addresses of embedded pages, in which access tokens stand. */
const KEEPS_ADDRESSES = ['Cache', 'Sessions', 'Sessions_Encrypted']

/** On Linux the engine kept its cache apart from a profile below the settings, under the same path. */
function removeFormerCache(profile: string) {
  const { XDG_CONFIG_HOME, XDG_CACHE_HOME } = process.env
  const path = relative(XDG_CONFIG_HOME || join(homedir(), '.config'), profile)
  if (process.platform !== 'linux' || !path || path.startsWith('..')) return
  const cache = join(XDG_CACHE_HOME || join(homedir(), '.cache'), path)
  rm(cache, { recursive: true, force: true }, () => undefined)
}

const usualProfile = (userDataFolder: string) => join(userDataFolder, 'engine')

/** Where the engine keeps what is its own. A snap is let into no hidden folder of the home, but has one there for itself. */
export function profileIn(userDataFolder: string, program: string) {
  const snap = snapOf(program)
  if (!snap) return usualProfile(userDataFolder)
  const mark = createHash('sha256').update(resolve(userDataFolder)).digest('hex').slice(0, 16)
  return join(homedir(), 'snap', snap, 'common', `devuzud-${mark}`)
}

/** The file in a profile that every start writes. */
const preferencesFile = (profile: string) => join(profile, 'Default', 'Preferences')

/** About what a new profile takes. */
const ROOM = 4 * 2 ** 20

/** Fails where no profile can be kept, for want of rights or of room: the engine would end there without a word. */
export function checkProfile(userDataFolder: string) {
  const file = preferencesFile(usualProfile(userDataFolder))
  if (existsSync(file)) return accessSync(file, constants.W_OK)
  const { bavail, bsize } = statfsSync(userDataFolder)
  if (bavail * bsize < ROOM) throw new Error('the disk is full')
}

/** The engine reads its preferences once, at its start; what else it keeps there stays. */
export function prepareProfile(profile: string, cookieHosts: string[]) {
  for (const name of KEEPS_ADDRESSES)
    rmSync(join(profile, 'Default', name), { recursive: true, force: true })
  removeFormerCache(profile)
  const file = preferencesFile(profile)
  const stored = read(file)
  const wanted = {
    ...preferences(cookieHosts),
    'browser.app_window_placement': firstBounds(profile),
  }
  for (const [path, value] of Object.entries(wanted)) {
    const names = path.split('.')
    const last = names.pop()!
    names.reduce((tree, name) => (tree[name] ??= {}) as Tree, stored)[last] = value
  }
  mkdirSync(dirname(file), { recursive: true, mode: 0o700 })
  writeFileSync(file, JSON.stringify(stored), { mode: 0o600 })
}
