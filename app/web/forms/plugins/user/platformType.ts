import type * as desktop from '../../../../plugins/user/platformType'

/** Whatever system the browser runs on. */
export const platformCode: typeof desktop.platformCode = () => 'QVWB'

export const setmacenv: typeof desktop.setmacenv = async () => undefined
