/*
 * Checks which years survive a change of the calendar year, both in a choice already open and in
 * one read anew from storage.
 */
import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useChoice } from './choice'

/**
 * Hoisted because `vi.mock` is moved above ordinary declarations.
 */
const held = vi.hoisted(() => new Map<string, unknown>())
vi.mock('@/app_shell/storage/pageStorage', () => ({ storage: held }))

// Months count from 0: this is noon on 31 December, so one day later is 2027.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 11, 31, 12) }))
afterEach(() => void vi.useRealTimers())

it.each([
  ['go on with the calendar', {}, ['2023', '2027']],
  ['stay once chosen', { startYear: '2021' }, ['2021', '2026']],
])('years %s', (_, years, later) => {
  const scope = effectScope()
  const choice = scope.run(useChoice)!
  choice.value = { ...choice.value, dateType: 2, ...years }
  vi.advanceTimersByTime(86_400_000)

  for (const { value } of [choice, scope.run(useChoice)!]) {
    expect([value.startYear, value.endYear]).toEqual(later)
    expect(value.dateType).toBe(2)
  }
  scope.stop()
})
