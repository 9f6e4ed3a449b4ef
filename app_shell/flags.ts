// Fixed when the pages are built. Each is read by its full name, so that the build can drop what it switches off.
/** The pages are served to a browser. */
export const isWeb = import.meta.env.VITE_BUILD_TARGET === 'web'
/** Quotes come from the native client. */
export const isHQ = import.meta.env.VITE_DATA_SOURCE === 'HQ'
/** Start-up also fills the local code-table database. */
export const ifInitDbCodeTable = import.meta.env.VITE_CODE_TABLE_DB === '1'
/** The keyboard wizard answers its ranked shortcuts alone. */
export const isWizardSort = import.meta.env.VITE_WIZARD_SORT === '1'

export const showMainHeaderOprationBar = !isWeb
/** Title bars follow their window's full-screen events. */
export const ifWindowMax = !isWeb
/** A sign-in starts the upload of error logs. */
export const ifStartUpload = !isWeb
export const showSpin = !isWeb
export const ifUpdate = !isWeb
export const ifSaveUserInfo = isWeb
/** The storage key of the sign-in answer in the web build. */
export const userInfoStorageKey = 'USER_INFO_WEB'
/** The user's banner shows between sign-in and main window. */
export const isJumpToBanner = !isWeb
export const isSetZoom = !isWeb
export const isShowProxySetter = !isWeb
export const isShowCloseButton = !isWeb
export const ifZoom = !isWeb
/** Exports ask where to write. */
export const ifGetFilePathWhenExport = !isWeb
export const ifAddRouterHook = isWeb
export const ifAddMessageEventListener = isWeb
export const ifShowIndexSetting = !isWeb

/** What `zuf.api.user.setmacenv` is told at the start of a page. */
export const platformEdition = import.meta.env.VITE_PLATFORM_EDITION === 'Kylin' ? 'kylin' : null
