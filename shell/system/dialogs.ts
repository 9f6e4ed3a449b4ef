import { statSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { characterSet } from '../engine/characterSet'
import type { DialogRequest } from '../types'
import { run, type RunOptions } from './run'

/** Asks the user for paths. Nothing is chosen when the answer is empty; a missing program rejects. */
type Asker = (request: DialogRequest, options: RunOptions) => Promise<string[]>

const wants = ({ properties = [] }: DialogRequest, property: string) =>
  (properties as string[]).includes(property)

const isFolder = (path: string) =>
  !!path && !!statSync(path, { throwIfNoEntry: false })?.isDirectory()

const lines = (text: string) => text.split(/\r?\n/).filter(Boolean)

const patterns = (extensions: string[]) =>
  extensions.map((extension) => (extension === '*' ? '*' : `*.${extension}`))

/** Also inside Wayland, only a window of X11 can be kept before the one that asks. Both take the next where it fails. */
const env = { GDK_BACKEND: 'x11,*', QT_QPA_PLATFORM: 'xcb;wayland' }

/** Both programs answer 1 when the user cancels, and more when they could not ask. */
async function answerOf(program: string, args: string[], options: RunOptions) {
  const { code, output } = await run(program, args, { ...options, env: { ...env, ...options.env } })
  if (code > 1) throw new Error(`${program} has failed with ${code}`)
  return lines(output)
}

const zenity: Asker = (request, options) => {
  const { type, title = '', defaultPath = '', filters = [] } = request
  // Without a slash at its end, a folder would only be marked in the one around it.
  const start = isFolder(defaultPath) ? join(defaultPath, '/') : defaultPath
  const args = [
    '--file-selection',
    '--separator=\n',
    `--title=${title}`,
    '--modal',
    ...(start ? [`--filename=${start}`] : []),
    ...(type === 'save' ? ['--save', '--confirm-overwrite'] : []),
    ...(wants(request, 'openDirectory') ? ['--directory'] : []),
    ...(wants(request, 'multiSelections') ? ['--multiple'] : []),
    ...filters.map(
      ({ name, extensions }) => `--file-filter=${name} | ${patterns(extensions).join(' ')}`,
    ),
  ]
  // It refuses Chinese titles and names in another character set. `kdialog` takes them, and speaks the chosen language.
  return answerOf('zenity', args, { ...options, env: characterSet() })
}

const kdialog: Asker = (request, options) => {
  const { type, title = '', defaultPath = '.', filters = [] } = request
  const folder = wants(request, 'openDirectory')
  const kind = type === 'save' ? 'save' : 'open'
  const args = [
    '--title',
    title,
    ...(wants(request, 'multiSelections') ? ['--multiple', '--separate-output'] : []),
    folder ? '--getexistingdirectory' : `--get${kind}filename`,
    defaultPath,
    ...(folder || !filters.length
      ? []
      : [
          filters
            .map(({ name, extensions }) => `${name} (${patterns(extensions).join(' ')})`)
            .join('\n'),
        ]),
  ]
  return answerOf('kdialog', args, options)
}

/** The request reaches the script as data in its arguments, never as a part of the script. */
const appleScript = `
ObjC.import('Foundation')
function run([text]) {
  const request = JSON.parse(text)
  const app = Application.currentApplication()
  app.includeStandardAdditions = true
  const options = {}
  if (request.title) options.withPrompt = request.title
  if (request.folder) options.defaultLocation = Path(request.folder)
  if (request.type === 'save') {
    if (request.name) options.defaultName = request.name
    return String(app.chooseFileName(options))
  }
  if (request.multiple) options.multipleSelectionsAllowed = true
  if (request.extensions.length && !request.directory) options.ofType = request.extensions
  const chosen = request.directory ? app.chooseFolder(options) : app.chooseFile(options)
  return [].concat(chosen).map(String).join('\\n')
}`

const powerShell = `
$ErrorActionPreference = 'Stop'
[Console]::OutputEncoding = [Text.Encoding]::UTF8
Add-Type -AssemblyName System.Windows.Forms
$request = $env:DIALOG_REQUEST | ConvertFrom-Json
if ($request.directory) {
  $dialog = New-Object Windows.Forms.FolderBrowserDialog
  $dialog.Description = $request.title
  if ($request.folder) { $dialog.SelectedPath = $request.folder }
} else {
  $kind = if ($request.type -eq 'save') { 'SaveFileDialog' } else { 'OpenFileDialog' }
  $dialog = New-Object "Windows.Forms.$kind"
  $dialog.Title = $request.title
  $dialog.Filter = $request.filter
  $dialog.FileName = $request.name
  $dialog.InitialDirectory = $request.folder
  if ($request.multiple) { $dialog.Multiselect = $true }
}
$owner = New-Object Windows.Forms.Form -Property @{ TopMost = $true }
if ($dialog.ShowDialog($owner) -eq 'OK') {
  if ($request.directory) { $dialog.SelectedPath } else { $dialog.FileNames }
}`

/** A path that ends in a folder has no name to propose. */
function describe(request: DialogRequest) {
  const { type, title = '', defaultPath = '', filters = [] } = request
  const directory = wants(request, 'openDirectory')
  const hasNoName = directory || !defaultPath || isFolder(defaultPath)
  return {
    type,
    title,
    directory,
    multiple: wants(request, 'multiSelections'),
    folder: hasNoName ? defaultPath : dirname(join(defaultPath)),
    name: hasNoName ? '' : basename(defaultPath),
    extensions: filters.flatMap(({ extensions }) => extensions).filter((text) => text !== '*'),
    filter: filters
      .map(({ name, extensions }) => `${name}|${patterns(extensions).join(';')}`)
      .join('|'),
  }
}

const askers: Partial<Record<NodeJS.Platform, Asker[]>> = {
  darwin: [
    async (request, options) => {
      const args = ['-l', 'JavaScript', '-e', appleScript, JSON.stringify(describe(request))]
      return lines((await run('osascript', args, options)).output)
    },
  ],
  win32: [
    async (request, options) => {
      const env = { DIALOG_REQUEST: JSON.stringify(describe(request)) }
      const args = ['-NoProfile', '-STA', '-Command', powerShell]
      return lines((await run('powershell.exe', args, { ...options, env })).output)
    },
  ],
  linux: [zenity, kdialog],
}

/** Asks with the first program that there is; nothing when the system has none. */
export async function askForPaths(
  request: DialogRequest,
  options: RunOptions,
): Promise<string[] | undefined> {
  for (const ask of askers[process.platform] ?? [])
    try {
      return await ask(request, options)
    } catch {
      if (options.signal?.aborted) return []
      // A program that is not installed leaves the question to the next one.
    }
}
