import { computed, ref, watch } from 'vue'
import { zuf } from '@/app_shell/zuf'
import { mayReplace } from '@/components/common/dialogs/mayReplace'
import type { FileQuestion } from '@/contract/fileQuestion'
import type { FolderItem } from '@/contract/services/runtime'
import { nameIn, parentOf, pathIn, withEnding } from './paths'
import { useFolder } from './useFolder'

/** In bytes; a Chinese character has three. */
const LONGEST_NAME = 255

const isThere = (path: string) => zuf.api.fs.access(path)
const isFolder = (path: string) =>
  zuf.api.fs.readFolder(path).then(
    () => true,
    () => false,
  )

/** What the window was opened to ask, and the way to its answer. */
export function useFileQuestion({
  type,
  defaultPath,
  filters = [],
  properties = [],
  buttonLabel,
}: FileQuestion) {
  const wantsFolder = properties.includes('openDirectory')
  const isSaving = type === 'save'
  const endings = filters.flatMap(({ extensions }) => extensions.map((text) => text.toLowerCase()))
  const takesAll = !endings.length || endings.includes('*')
  const fits = ({ name }: FolderItem) =>
    takesAll || endings.some((ending) => name.toLowerCase().endsWith(`.${ending}`))

  const folder = useFolder((item) => item.isFolder || (!wantsFolder && fits(item)))
  const selected = ref(-1)
  const proposed = isSaving ? nameIn(defaultPath) : ''
  const name = ref(proposed)
  const chosen = computed(() => folder.items.value[selected.value])

  watch(folder.items, () => (selected.value = -1))
  watch(chosen, (item) => isSaving && item && !item.isFolder && (name.value = item.name))
  const begun = folder.begin(isSaving ? parentOf(defaultPath) : defaultPath)

  const answer = (...paths: string[]) =>
    void zuf.api.platform.publish('files/chosen', { windowId: zuf.id, paths })

  async function save() {
    const text = name.value.trim()
    if (!text) return void (folder.problem.value = '请输入文件名')
    const [typed, path] = [text, withEnding(text, proposed)].map((one) =>
      pathIn(folder.path.value, one),
    )
    if (await isFolder(typed!)) {
      name.value = proposed
      return void folder.go(typed!)
    }
    if (new TextEncoder().encode(nameIn(path!)).length > LONGEST_NAME)
      return void (folder.problem.value = '文件名过长')
    // A name with a date, such as 12/28, asks for one.
    const parent = parentOf(path!)
    if (!(await isFolder(parent))) return void (folder.problem.value = `无法打开文件夹“${parent}”`)
    if (await mayReplace(path!)) answer(path!)
  }

  /** Where a typed path leads: into a folder, or to the file that is asked for. */
  async function goTo(typed: string) {
    const path = typed.trim()
    const isFile = async () => !(await isFolder(path)) && (await isThere(path))
    if (!isSaving && !wantsFolder && (await isFile())) answer(path)
    else void folder.go(path)
  }

  /** What Enter and a double-click do in the list. */
  function open() {
    const item = chosen.value
    if (item?.isFolder) void folder.go(pathIn(folder.path.value, item.name))
    else void accept()
  }

  /** What the button does. A quick user is faster than the first folder, and means that one. */
  async function accept() {
    await begun
    if (isSaving) return void save()
    const item = chosen.value
    if (wantsFolder) answer(item ? pathIn(folder.path.value, item.name) : folder.path.value)
    else if (item?.isFolder) open()
    else if (item) answer(pathIn(folder.path.value, item.name))
  }

  const verb = buttonLabel || (isSaving ? '保存' : wantsFolder ? '选择' : '打开')
  return { ...folder, selected, name, isSaving, verb, goTo, open, accept, cancel: () => answer() }
}
