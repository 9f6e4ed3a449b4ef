import { showMessageBox } from '@/components/common/dialogs/boxes'
import { host } from '@/components/common/host'

/** Tells who wants real-time quotes whom to ask for them. */
export const showDelayNotice = () =>
  void showMessageBox({
    message: `当前为延时行情，如需实时行情，请联系客服。\n${host.customerServicePhone}  ${host.customerServiceMail}`,
  })
