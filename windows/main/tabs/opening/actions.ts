/*
 * Maps function codes to handlers that open dialogs or windows, change a store or publish a
 * message. The opening code takes the first way that fits and looks in this table first, so a wish
 * with a listed code never gets as far as the planning of a tab, even if it carries an address.
 */
import {
  aboutFunctionCode,
  excelGuideFunctionCode,
  feedbackFunctionCode,
  imFunctionCode,
  optionCalculatorFunctionCode,
  plateManagerFunctionCode,
  settingFunctionCode,
  warningFunctionCode,
} from '@/app_shell/functions/functionCodeTables'
import { useQuotesStore } from '@/app_shell/store/quotes'
import { zuf } from '@/app_shell/zuf'
import { getTemplate } from '../../addresses/pageAddress'
import { openFeedbackWindow, openImWindow } from '../../dialogs/functionWindows'
import { openDialog } from '../../dialogs/openDialog'
import type { Wish } from './wish'

/** Functions that open something else than a tab. */
export const actions: Partial<Record<string, (wish: Wish) => unknown>> = {
  [settingFunctionCode]: () => openDialog('settings', {}),
  [aboutFunctionCode]: () => openDialog('about', {}),
  // The dialog waits for its address, so it does not open at all if the template cannot be
  // resolved.
  [excelGuideFunctionCode]: async ({ fn }) =>
    openDialog('excelGuide', { url: await getTemplate(fn?.functionParam ?? '') }),
  [optionCalculatorFunctionCode]: () => openDialog('optionCalculator', {}),
  [plateManagerFunctionCode]: () => useQuotesStore().setShowNewPlate({ newPlateShow: false }),
  [warningFunctionCode]: () => zuf.channel.publish('openWarning', { type: 1 }),
  [imFunctionCode]: () => openImWindow(),
  [feedbackFunctionCode]: () => openFeedbackWindow(),
}
