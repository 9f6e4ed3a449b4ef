import { ref, shallowRef } from 'vue'
import { zuf } from '@/app_shell/zuf'
import type { FolderItem } from '@/contract/services/runtime'
import { parentOf } from './paths'

const inOrder = (a: FolderItem, b: FolderItem) =>
  Number(b.isFolder) - Number(a.isFolder) || a.name.localeCompare(b.name, 'zh-CN')

/** The folder that the user looks into. */
export function useFolder(isShown: (item: FolderItem) => boolean) {
  const path = ref('')
  const items = shallowRef<FolderItem[]>([])
  const problem = ref('')
  let wanted = ''

  /** Answers whether there is such a folder. What is shown stays if not. */
  async function go(next: string): Promise<boolean> {
    wanted = next
    const found = await zuf.api.fs.readFolder(next).catch(() => undefined)
    if (wanted !== next) return true
    problem.value = found ? '' : `无法打开文件夹“${next}”`
    if (!found) return false
    path.value = next
    items.value = found.filter(isShown).sort(inOrder)
    return true
  }

  /** Goes to a folder, or to the nearest one above it that there is. */
  async function begin(first: string) {
    for (let next = first; !(await go(next)) && next !== '/';) next = parentOf(next)
  }

  return { path, items, problem, go, begin, up: () => go(parentOf(path.value)) }
}
