/** Names of stored values that several screens share. */
export const storageKeys = {
  /** The user's settings record, in the store of the signed-in user. */
  setting: 'system.setting',
  /** Members of that record. */
  appearance: 'appearance',
  theme: 'theme',
  basic: 'basic',
  business: 'business',
  /** The chosen main site and proxy, in the main-process storage. */
  network: 'system.network',

  /** The rest lives in the page storage. */
  loginUsers: 'login.users',
  isAutologin: 'login.isAutologin',
  historyTabs: 'history.tabs',
  historyNames: 'history.names',
  showTabNumber: 'history.showTabNumber',
} as const
