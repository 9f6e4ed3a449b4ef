import { onScopeDispose, ref, shallowRef } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { ifStartUpload, isJumpToBanner } from '@/app_shell/flags'
import { useRootStore } from '@/app_shell/store/root'
import { zuf } from '@/app_shell/zuf'
import { renewRememberedPassword } from '../signIn/rememberedAccounts'
import { signIn as signInAgain, type AcceptedSignIn } from '../signIn/signIn'
import { useUpdateCheck } from '../update/useUpdateCheck'
import { handOverToAddIn } from './addIn'
import { fetchBanner } from './banner'
import { noteSignIn } from './noteSignIn'
import { askForMarkets, openMainWindow } from './openMainWindow'

const BANNER_TIME = 3_000
const INSTALL_DELAY = 500

/** What the user does before the terminal opens for the first time. */
const firstSteps = { 50005: 'modifyPwd', 50011: 'fillInfo' } as const

export type FirstStep = (typeof firstSteps)[keyof typeof firstSteps]

/** The road from an accepted sign-in to the main window. */
export function useRoadToMain(excelLogin: boolean) {
  const route = useRoute()
  const router = useRouter()
  const store = useRootStore()
  const { checkVersion, downloadUpdate, version, progressInfo } = useUpdateCheck('login')

  const signIn = shallowRef<AcceptedSignIn>()
  const firstStep = ref<FirstStep>()
  const isUpdating = ref(false)
  const banner = ref('')

  async function enter(accepted: AcceptedSignIn) {
    signIn.value = accepted
    startLogUpload()
    await noteSignIn(accepted)

    firstStep.value = accepted.code === 200 ? undefined : firstSteps[accepted.code]
    if (!firstStep.value) await goOn()
  }

  async function goOn() {
    // The summaries of the markets and the banner are on their way while updates are looked for.
    if (!excelLogin) void askForMarkets()
    const picture = isJumpToBanner ? fetchBanner() : Promise.resolve(undefined)
    const update = await checkVersion(signIn.value!.result)
    if (update?.mode === 'force' && (await install())) return
    await showBanner(picture)
    await leave()
  }

  function startLogUpload() {
    const { mainSite, proxy } = store
    if (!ifStartUpload) return
    void zuf.api.upload.logUpload({ siteName: mainSite['@Desc'], proxyType: proxy.type })
  }

  /** Ends the application, unless the update cannot be had. */
  async function install(): Promise<boolean> {
    isUpdating.value = true
    try {
      await downloadUpdate()
      await pause(INSTALL_DELAY)
      await zuf.api.updater.install({ isRestart: true, isSilent: true })
      return true
    } catch {
      isUpdating.value = false
      return false
    }
  }

  async function showBanner(picture: Promise<string | undefined>) {
    banner.value = (await picture) ?? ''
    if (banner.value) await pause(BANNER_TIME)
  }

  async function leave() {
    if (excelLogin) {
      banner.value = ''
      return handOverToAddIn()
    }
    const address = ownAddress(route.query.redirectUrl)
    if (address) return location.assign(address)
    await openMainWindow(router)
  }

  /** The new password counts from here on; answers why it does not, if it does not. */
  async function passwordChanged(password: string): Promise<string> {
    const { userInfo } = signIn.value!.result
    const { loginName } = userInfo
    const { accepted, message } = await signInAgain({ loginName, password })
    if (!accepted) return message
    void renewRememberedPassword(userInfo, password)
    void enter(accepted)
    return ''
  }

  /** Whoever came with a code has no password to sign in with again, but tokens that are as good. */
  async function informationCompleted(): Promise<string> {
    const { credentials } = signIn.value!
    if (!credentials) {
      firstStep.value = undefined
      void goOn()
      return ''
    }
    const { accepted, message } = await signInAgain(credentials)
    if (accepted) void enter(accepted)
    return accepted ? '' : message
  }

  let timer: ReturnType<typeof setTimeout>
  const pause = (time: number) => new Promise((resolve) => (timer = setTimeout(resolve, time)))
  onScopeDispose(() => clearTimeout(timer))

  return {
    signIn,
    firstStep,
    isUpdating,
    banner,
    version,
    progressInfo,
    enter,
    passwordChanged,
    informationCompleted,
  }
}

/** This page reaches every service of the main process, so it never leaves for a foreign one. */
function ownAddress(query: unknown): string | undefined {
  if (typeof query !== 'string' || !query) return undefined
  try {
    const { origin, href } = new URL(decodeURIComponent(query), location.href)
    return origin === location.origin ? href : undefined
  } catch {
    return undefined // Not an address at all.
  }
}
