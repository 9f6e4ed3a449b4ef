/*
 * Checks the functions that turn raw system values into text and records, without running a
 * command.
 */
import { expect, it } from 'vitest'
import { parseDiskFree, parseLogicalDisks } from './os'
import { timezoneText } from './timezone'

// Minutes count westwards, so the sign turns: -480 gives 8. The plus is fixed text, hence +-5.
it.each([
  [-480, 'UTC+8'],
  [300, 'UTC+-5'],
  [-330, 'UTC+5.5'],
  [0, 'UTC+0'],
])('writes a zone %i minutes west of Greenwich', (minutes, text) => {
  expect(timezoneText(minutes)).toBe(text)
})

it('reads the disks of both kinds of systems', () => {
  const posix = `Filesystem 1024-blocks   Used Available Capacity Mounted on
/dev/sda1       102400  51200     51200      50% /
//server/data     2048   1024      1024      50% /mnt/my data
`
  // The second mount point has a space in its name and must come back whole.
  expect(parseDiskFree(posix).map(({ mounted, available }) => [mounted, available])).toEqual([
    ['/', '51200'],
    ['/mnt/my data', '1024'],
  ])
  expect(parseLogicalDisks('Caption=C:\r\nFreeSpace=42\r\nCaption=D:\r\nFreeSpace=\r\n')).toEqual([
    { mounted: 'c:', available: 42 },
    { mounted: 'd:', available: 0 },
  ])
})
