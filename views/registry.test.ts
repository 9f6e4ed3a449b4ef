import { expect, it } from 'vitest'
import { aboutFunctionCode, settingFunctionCode } from '@/app_shell/functions/functionCodeTables'
import { functionComponentMap } from '@/app_shell/functions/functionComponentMap'
import { viewOf } from './registry'

// Views are found by their file names: one that is misspelt would leave its tab blank, and the tour would pass it by.
it('has a view for every function code but those of two dialogs', () => {
  const withoutView = Object.keys(functionComponentMap).filter((code) => !viewOf(code))
  expect(withoutView).toEqual([settingFunctionCode, aboutFunctionCode])
})
