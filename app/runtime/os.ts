/*
 * Gathers facts about the machine. The system data is read once, when this module loads, while
 * disks are listed anew at each call, by PowerShell on Windows and by df elsewhere. Each listing
 * has its own parser, and both give the same kind of records.
 */
import { execFile } from 'node:child_process'
import { access } from 'node:fs/promises'
import { networkInterfaces, release } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import type { DiskInfo, OsService, SystemInfo } from '@/contract/services/runtime'
import { known } from './bridge/members'
import { timezoneText } from './timezone'

const run = promisify(execFile)

const firstOutside = () =>
  Object.values(networkInterfaces())
    .flat()
    .find((found) => found && !found.internal)

/**
 * A later change of time zone or network does not show here until the next start.
 */
const [getSystemInfo] = known<SystemInfo>({
  release: release(),
  platform: process.platform as SystemInfo['platform'],
  timezone: timezoneText(new Date().getTimezoneOffset()),
  mac: firstOutside()?.mac ?? '',
})

/** Reads the POSIX listing: a header, then six columns a disk. */
export function parseDiskFree(listing: string): DiskInfo[] {
  return listing
    .trim()
    .split('\n')
    .slice(1)
    .map((line) => {
      // Splitting also cuts mount points that contain spaces: "/mnt/my data" arrives as two
      // pieces, which join puts together again.
      const [filesystem, blocks, used, available = '', capacity, ...mounted] = line.split(/ +/)
      return { filesystem, blocks, used, available, capacity, mounted: mounted.join(' ') }
    })
}

/** Reads "Caption=C:" and "FreeSpace=…" lines; a caption begins a disk. */
export function parseLogicalDisks(listing: string): DiskInfo[] {
  const disks: DiskInfo[] = []
  for (const line of listing.split(/\r?\n/)) {
    // A drive that reports no free space gives "FreeSpace=", whose empty value counts as 0.
    const [, name, value = ''] = /^(\w+)=(.*)$/.exec(line.trim()) ?? []
    if (name === 'Caption') disks.push({ mounted: value.toLowerCase(), available: 0 })
    else if (name === 'FreeSpace' && disks.length) disks.at(-1)!.available = Number(value) || 0
  }
  return disks
}

const WINDOWS_DISKS =
  'Get-CimInstance Win32_LogicalDisk | ForEach-Object { "Caption=$($_.DeviceID)"; "FreeSpace=$($_.FreeSpace)" }'

async function getDiskInfo() {
  const windows = process.platform === 'win32'
  try {
    const { stdout, stderr } = windows
      ? await run('powershell', ['-NoProfile', '-Command', WINDOWS_DISKS])
      : await run('df', ['-Pk'])
    // Any output on stderr discards the whole listing, even if stdout has lines. Callers get an
    // empty list then, as when the command fails.
    if (stderr) return []
    return windows ? parseLogicalDisks(stdout) : parseDiskFree(stdout)
  } catch {
    return []
  }
}

export const os: OsService = {
  getSystemInfo,
  getDiskInfo,
  // Looks one level above APP_PATH, or above the working directory when that is not set.
  isTest: () =>
    access(join(process.env.APP_PATH ?? '.', '..', 'testvisible.txt')).then(
      () => true,
      () => false,
    ),
}
