/*
 * Finds out whether a newer version exists and follows its download. A check first points the
 * updater at the feed of the user's release group and starts reading the description there; when
 * the updater then announces an update, that description is compared with the running version and
 * settles the answer. The callbacks handed over for the check serve the download too: they fill
 * `progressInfo` and call two replaceable hooks that `downloadUpdate` sets. A download therefore
 * hears of its end only if `checkVersion` has run before it.
 */
import { onMounted, ref } from 'vue'
import type { LoginResult } from '@/contract/account'
import { fromJsonText } from '@/contract/kinds'
import { addressIn } from '@/contract/servers'
import { ifUpdate } from '@/app_shell/flags'
import { readServerList } from '@/app_shell/network/serverList'
import { logFailure } from '@/app_shell/utils/logFailure'
import { log } from '@/app_shell/utils/log'
import { zuf } from '@/app_shell/zuf'

/** What stands beside the files of a version. */
export interface UpdateDescriptor {
  version: string
  /** "force" installs at once, "normal" asks, "silent" waits for the next start. */
  mode: 'force' | 'normal' | 'silent'
}

export interface DownloadProgress {
  percent?: number
  bytesPerSecond?: number
  transferred?: number
  total?: number
}

/** The function that names a user's release group in its parameter. */
const RELEASE_GROUP = '2005'

/**
 * Falls back to "allusers" without a sign-in, without such a function, or where the function has
 * no parameter.
 */
const releaseGroup = (result: LoginResult | null) =>
  result?.authorities.functionDatas.find(({ functionCmd }) => functionCmd === RELEASE_GROUP)
    ?.functionParam ?? 'allusers'

const json = (value: unknown) => JSON.stringify(value)

/** `asker` tells in the log who has asked. */
export function useUpdateCheck(asker = 'main') {
  const { updater, user, storage } = zuf.api
  const version = ref<string>()
  const progressInfo = ref<DownloadProgress>({})
  // Held as a promise so that a check can start while the text is still being read; `findNewer`
  // waits for it.
  let description: Promise<UpdateDescriptor | undefined> = Promise.resolve(undefined)
  // Empty until a download starts, so an event during a mere check changes nothing here.
  let onDownloaded = () => {}
  let onFailure = (_reason: unknown) => {}

  async function readDescription(address?: string) {
    try {
      return (await updater.getDescJson(address)) as UpdateDescriptor | undefined
    } catch (error) {
      log(`获取descJson 失败！${(error as Error).message}`, 'error')
      return undefined
    }
  }

  // Used when the caller passes no sign-in of its own; an empty answer is handed on unparsed and
  // leads to "allusers".
  async function heldSignIn() {
    const text = await user.userInfo()
    return text && fromJsonText(text)
  }

  /** Each release group has a feed of its own. */
  async function setFeed(signedIn?: LoginResult) {
    try {
      const base = addressIn(await readServerList(), 'Dazozizezezir')
      if (!base) throw new Error('The server list names no updates')
      const path = `${base}/${releaseGroup(signedIn ?? (await heldSignIn()))}`
      await updater.setFeed({ path })
      // Not awaited, and reached only once the feed is set. After a failure above, `description`
      // keeps its previous value and the check still goes on.
      description = readDescription(path)
    } catch {
      log('获取更新地址失败')
    }
  }

  /** The description decides, not the feed: it may hold a version back. */
  async function findNewer(info: { version?: string }) {
    log(`onUpdateAvailable:${json(info)}`)
    const found = await description
    const order = found && (await updater.compareVersion(found.version))
    log(`compareResult:${order} 1 大于; 0 等于; -1 小于`)
    log(`desc:${json(found)}`)
    // An order of 1 passes; 0 and a missing order are falsy, and -1 is below zero.
    if (!found || !order || order < 0) return undefined
    // Taken from the updater's announcement, while the comparison used the description's version.
    // It stays undefined if the announcement names none.
    version.value = info.version
    return found
  }

  /** Answers the newer version that there is, if any. A failure counts as none. */
  async function checkVersion(signedIn?: LoginResult): Promise<UpdateDescriptor | undefined> {
    if (!ifUpdate) return undefined
    await setFeed(signedIn)
    return new Promise((resolve) => {
      // A promise settles once, so whichever event comes first decides; later calls, such as an
      // error during the download, are merely logged.
      function answer(event: string, found?: UpdateDescriptor) {
        log(`${asker} ${event}`)
        resolve(found)
      }
      function giveUp(error: unknown) {
        logFailure('no update', error)
        answer('onUpdateNotAvailable')
      }
      const callbacks = {
        onChecking: () => log('onChecking...'),
        onUpdateAvailable: (info: unknown) =>
          void findNewer(info ?? {}).then(
            (found) => answer(found ? 'onUpdateAvailable' : 'onUpdateNotAvailable', found),
            giveUp,
          ),
        onUpdateNotAvailable(reason: string) {
          log(`onUpdateNotAvailable ${reason}`)
          answer('onUpdateNotAvailable')
        },
        onError(error: unknown) {
          log(json(error), 'error')
          answer('onUpdateError')
          // One callback serves both phases: the line above ends a running check, this one a
          // running download.
          onFailure(error)
        },
        onDownloadProgress: (progress: unknown) =>
          void (progressInfo.value = progress as DownloadProgress),
        onUpdateDownloaded: () => onDownloaded(),
      }
      updater.check(callbacks).catch(giveUp)
    })
  }

  /** Resolves when the update is there. */
  const downloadUpdate = () =>
    new Promise<void>((resolve, reject) => {
      // Success is heard through `onUpdateDownloaded`, not through the updater's promise, of which
      // only a rejection counts.
      onDownloaded = resolve
      onFailure = reject
      updater.downloadUpdate().catch(reject)
    })

  onMounted(async () => {
    if (ifUpdate) description = readDescription(await storage.get('feedUrl'))
  })

  return { version, progressInfo, checkVersion, downloadUpdate }
}
