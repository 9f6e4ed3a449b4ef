import { basename, dirname, join } from 'node:path'
import type { DialogRequest } from '../types'
import { run } from './run'

/** Asks the user for paths. Nothing is chosen when the answer is empty; a missing program rejects. */
type Asker = (request: DialogRequest) => Promise<string[]>

const wants = ({ properties = [] }: DialogRequest, property: string) =>
  (properties as string[]).includes(property)

const lines = (text: string) => text.split(/\r?\n/).filter(Boolean)

const patterns = (extensions: string[]) =>
  extensions.map((extension) => (extension === '*' ? '*' : `*.${extension}`))

const zenity: Asker = async (request) => {
  const { type, title, defaultPath, filters = [] } = request
  const { output } = await run('zenity', [
    '--file-selection',
    '--separator=\n',
    ...(title ? [`--title=${title}`] : []),
    ...(defaultPath ? [`--filename=${defaultPath}`] : []),
    ...(type === 'save' ? ['--save', '--confirm-overwrite'] : []),
    ...(wants(request, 'openDirectory') ? ['--directory'] : []),
    ...(wants(request, 'multiSelections') ? ['--multiple'] : []),
    ...filters.map(
      ({ name, extensions }) => `--file-filter=${name} | ${patterns(extensions).join(' ')}`,
    ),
  ])
  return lines(output)
}

const kdialog: Asker = async (request) => {
  const { type, title, defaultPath = '.', filters = [] } = request
  const folder = wants(request, 'openDirectory')
  const kind = type === 'save' ? 'save' : 'open'
  const { output } = await run('kdialog', [
    ...(title ? ['--title', title] : []),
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
  ])
  return lines(output)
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
  return {
    type,
    title,
    directory,
    multiple: wants(request, 'multiSelections'),
    folder: directory || !defaultPath ? defaultPath : dirname(join(defaultPath)),
    name: directory || !defaultPath ? '' : basename(defaultPath),
    extensions: filters.flatMap(({ extensions }) => extensions).filter((text) => text !== '*'),
    filter: filters
      .map(({ name, extensions }) => `${name}|${patterns(extensions).join(';')}`)
      .join('|'),
  }
}

const askers: Partial<Record<NodeJS.Platform, Asker[]>> = {
  darwin: [
    async (request) => {
      const text = JSON.stringify(describe(request))
      return lines((await run('osascript', ['-l', 'JavaScript', '-e', appleScript, text])).output)
    },
  ],
  win32: [
    async (request) => {
      const environment = { DIALOG_REQUEST: JSON.stringify(describe(request)) }
      const args = ['-NoProfile', '-STA', '-Command', powerShell]
      return lines((await run('powershell.exe', args, environment)).output)
    },
  ],
  linux: [zenity, kdialog],
}

export async function askForPaths(request: DialogRequest): Promise<string[]> {
  for (const ask of askers[process.platform] ?? [])
    try {
      return await ask(request)
    } catch {
      // Not installed: the next one.
    }
  throw new Error('No file dialog available: install zenity or kdialog.')
}
