import { zuf } from '../core'
import { ok } from './messages'

/** What the notch takes of the screen. */
const NOTCH = 38

/** The device that one mini-program finds itself on. */
export function createDevice() {
  const env = {
    brand: 'devtools',
    model: 'iPhone11',
    dpr: 2,
    deviceWidth: 375,
    deviceHeight: 667,
    statusBarHeight: 17,
    version: '1.0.5',
    system: 'iOS 10.0.1',
    platform: 'devtools',
    SDKVersion: '2.27.5.20200810',
  }

  /** Until a page names its phone, the device stays as it began. */
  function getSystemInfo() {
    if (zuf.phone) {
      const { device, width, height, system } = zuf.phone
      Object.assign(env, { model: device, deviceWidth: width, deviceHeight: height, system })
    }
    const { deviceWidth: width, deviceHeight: height } = env
    return ok({
      bluetoothEnabled: false,
      locationEnabled: false,
      wifiEnabled: true,
      safeArea: { right: width, bottom: height - NOTCH, left: 0, top: NOTCH, width, height },
      windowWidth: zuf.appletWidth ?? width,
      windowHeight: zuf.appletHeight ?? height,
    })
  }

  return { env, getSystemInfo }
}
