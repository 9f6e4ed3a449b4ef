/** Fixed when the pages are built: `VITE_BUILD_TARGET`, `VITE_DATA_SOURCE`, `VITE_PLATFORM_EDITION`. */
const { VITE_BUILD_TARGET, VITE_DATA_SOURCE, VITE_PLATFORM_EDITION } = import.meta.env

/** The choices between the variants of a build, by its target and its data source. */
export function createFlags(target?: string, dataSource?: string) {
  const isWeb = target === 'web'
  const isDesktop = !isWeb
  return {
    /** Start-up also fills the local code-table database. */
    ifInitDbCodeTable: false,
    /** The same pages served to a browser. */
    isWeb,
    showMainHeaderOprationBar: isDesktop,
    /** Title bars follow their window's full-screen events. */
    ifWindowMax: isDesktop,
    /** A sign-in starts the upload of error logs. */
    ifStartUpload: isDesktop,
    showSpin: isDesktop,
    ifUpdate: isDesktop,
    ifSaveUserInfo: isWeb,
    /** The keyboard wizard answers its ranked shortcuts alone. */
    isWizardSort: false,
    /** The storage key of the sign-in answer in the web build. */
    userInfoStorageKey: 'USER_INFO_WEB',
    /** The user's banner shows between sign-in and main window. */
    isJumpToBanner: isDesktop,
    isSetZoom: isDesktop,
    isShowProxySetter: isDesktop,
    isShowCloseButton: isDesktop,
    ifZoom: isDesktop,
    /** Exports ask where to write. */
    ifGetFilePathWhenExport: isDesktop,
    ifAddRouterHook: isWeb,
    ifAddMessageEventListener: isWeb,
    ifShowIndexSetting: isDesktop,
    /** Quotes come from the native client. */
    isHQ: dataSource === 'HQ',
  } as const
}

export const {
  ifInitDbCodeTable,
  isWeb,
  showMainHeaderOprationBar,
  ifWindowMax,
  ifStartUpload,
  showSpin,
  ifUpdate,
  ifSaveUserInfo,
  isWizardSort,
  userInfoStorageKey,
  isJumpToBanner,
  isSetZoom,
  isShowProxySetter,
  isShowCloseButton,
  ifZoom,
  ifGetFilePathWhenExport,
  ifAddRouterHook,
  ifAddMessageEventListener,
  ifShowIndexSetting,
  isHQ,
} = createFlags(VITE_BUILD_TARGET, VITE_DATA_SOURCE)

/** What `zuf.api.user.setmacenv` is told at the start of a page. */
export const platformEdition = VITE_PLATFORM_EDITION === 'Kylin' ? 'kylin' : null
