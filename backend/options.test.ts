/*
 * Checks that a clock time is read with or without colon and leading zero, and that impossible
 * ones are refused.
 */
import { expect, it } from 'vitest'
import { parseOptions } from './options'

const clockOf = (value: string) => parseOptions(['--clock', value]).options.clock

it.each(['09:30', '0930', '9:30', '930'])('reads %s as half past nine', (value) => {
  expect(clockOf(value)?.padStart(5, '0')).toBe('09:30')
})

it.each(['25:00', '0960', '9', '09:30:00'])('refuses %s as a time of the day', (value) => {
  expect(() => clockOf(value)).toThrow('--clock')
})
