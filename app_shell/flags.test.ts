/*
 * Loads the flags afresh under different build inputs and compares them with the expected set; a
 * value in the wrong case, such as 'Web', counts as not set.
 */
import { afterEach, expect, it, vi } from 'vitest'

afterEach(() => vi.unstubAllEnvs())

const off = { isWeb: false, isHQ: false, ifInitDbCodeTable: false, isWizardSort: false }
const desktop = { ...off, ifUpdate: true, ifSaveUserInfo: false }

it.each([
  [{}, desktop],
  [{ VITE_BUILD_TARGET: 'Web', VITE_DATA_SOURCE: 'hq', VITE_CODE_TABLE_DB: '0' }, desktop],
  [
    { VITE_BUILD_TARGET: 'web', VITE_DATA_SOURCE: 'HQ' },
    { ...off, isWeb: true, isHQ: true, ifUpdate: false, ifSaveUserInfo: true },
  ],
  [{ VITE_CODE_TABLE_DB: '1' }, { ...desktop, ifInitDbCodeTable: true }],
  [{ VITE_WIZARD_SORT: '1' }, { ...desktop, isWizardSort: true }],
])('reads the build inputs %o exactly', async (inputs, flags) => {
  for (const [name, value] of Object.entries(inputs)) vi.stubEnv(name, value)
  // The flags are computed on import, so a cached module would still show the previous row's
  // inputs.
  vi.resetModules()
  expect({ ...(await import('./flags')) }).toMatchObject(flags)
})
