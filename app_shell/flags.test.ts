import { expect, it } from 'vitest'
import { createFlags } from './flags'

it('reads the build inputs exactly', () => {
  expect(createFlags()).toMatchObject({
    isWeb: false,
    isHQ: false,
    ifUpdate: true,
    ifSaveUserInfo: false,
  })
  expect(createFlags('web', 'HQ')).toMatchObject({
    isWeb: true,
    isHQ: true,
    ifUpdate: false,
    ifSaveUserInfo: true,
  })
  expect(createFlags('Web', 'hq')).toEqual(createFlags())
})
