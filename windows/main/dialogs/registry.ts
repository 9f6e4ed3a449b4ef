import type { Component } from 'vue'
import { lateCode } from '@/app_shell/bootstrap/lateCode'
import type { WarningRequest } from '@/contract/alerts'
import type { StockCodeKey } from '@/contract/security'
import type { Topics } from '@/contract/topics'
import type { DownloadRequest } from '@/contract/services/net'
import type { Tour } from '../menus/model/firstLogin'
import type { History } from '../messages/history'
import type { JobOrder } from '../downloads/queue'
import FloatKeyboardWizard from '../wizard/FloatKeyboardWizard.vue'

/** What the dialogs of the main window are given; each of them emits "close". */
export interface DialogProps {
  settings: object
  about: object
  excelGuide: { url: string }
  /** A page of the web over the window. */
  webPage: { url: string; title?: string; width?: number; height?: number }
  feedback: Topics['page/feedback/open']
  messageCentre: { history: History }
  screenshot: { capture: ImageBitmap; onEnd: (picture?: string) => void }
  tour: { tours: Tour[] }
  optionCalculator: object
  watchListGroups: Record<string, unknown>
  alerts: { request: WarningRequest }
  addAlert: { selectCode?: StockCodeKey }
  downloads: object
  downloadBox: { request: DownloadRequest; onAddJob: (order: JobOrder) => void }
  /** A new version waits to be installed. */
  update: { visiable: boolean; onConfirm: () => void }
  keyboardWizard: object
  /** A tab is to be closed whose view has unsaved changes. */
  saveChanges: { prompt: string; onAnswer: (isSaved: boolean) => void; onClose: () => void }
  exit: object
}

export type DialogName = keyof DialogProps

interface DialogCode {
  default: Component
}

/** Dialogs, whose code is loaded when one is opened for the first time. */
export const dialogs: Record<DialogName, () => DialogCode | Promise<DialogCode>> = {
  // Comes with the window: its field must have the focus before the next key is pressed.
  keyboardWizard: () => ({ default: FloatKeyboardWizard }),
  saveChanges: lateCode(() => import('./SaveChanges.vue')),
  watchListGroups: lateCode(() => import('../watch_lists/QuoteNewPlate.vue')),
  alerts: lateCode(() => import('../alerts/WarningIndex.vue')),
  addAlert: lateCode(() => import('../alerts/WarningAdd.vue')),
  optionCalculator: lateCode(() => import('@/views/option_calculator/OptionPricingCalculator.vue')),
  about: lateCode(() => import('../information/About.vue')),
  excelGuide: lateCode(() => import('../information/Excel.vue')),
  webPage: lateCode(() => import('../information/CustomWebviewDialog.vue')),
  feedback: lateCode(() => import('../information/Feedback.vue')),
  messageCentre: lateCode(() => import('../messages/MessageNotify.vue')),
  screenshot: lateCode(() => import('../screenshot/Screenshot.vue')),
  tour: lateCode(() => import('../tours/GuidedTour.vue')),
  settings: lateCode(() => import('../../settings/VyrSetting.vue')),
  downloads: lateCode(() => import('../downloads/DownloadManager.vue')),
  downloadBox: lateCode(() => import('../downloads/DownloadBox.vue')),
  update: lateCode(() => import('@/components/common/update/UpdateCustom.vue')),
  exit: lateCode(() => import('../session/ConfirmCloseWindow.vue')),
}
