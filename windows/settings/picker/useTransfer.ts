import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import type { MarqueeIndex } from '@/app_shell/store/settings'
import { openBox } from '@/components/common/dialogs/openBox'
import CountdownNotice from '../CountdownNotice.vue'
import type { IndexGroup } from './indexTree'
import { isAmong, refusalOf, shift } from './moves'
import type { PickRequest } from './worker/t'

/** Warns, with a button that counts from 5 to 0. */
const warn = (message: string) =>
  openBox(CountdownNotice, {
    title: '警告',
    message,
    showMask: true,
    seconds: 6,
    caption: (left: number) => `确定 (${left - 1}s) `,
  })

/** The tree without what is selected, as the worker has answered last. */
function useUnselected(tree: IndexGroup[], selected: () => MarqueeIndex[]) {
  const worker = new Worker(new URL('./worker/t.ts', import.meta.url), { type: 'module' })
  const unselected = ref<IndexGroup[]>([])
  const owed = ref(0)

  worker.addEventListener('message', ({ data }: MessageEvent<IndexGroup[]>) => {
    // What the user has unfolded stays so.
    for (const [index, { isExpand }] of unselected.value.entries()) data[index]!.isExpand = isExpand
    unselected.value = data
    owed.value--
  })
  watch(
    selected,
    (selectedNode) => {
      owed.value++
      worker.postMessage({ target: tree, selectedNode } satisfies PickRequest)
    },
    { immediate: true },
  )
  onScopeDispose(() => worker.terminate())

  return { unselected, isComputing: computed(() => owed.value > 0) }
}

/** The two sides of the index picker, and the moves between them. Nothing here is stored. */
export function useTransfer(tree: IndexGroup[], symbol: readonly MarqueeIndex[]) {
  const selected = shallowRef(symbol.map((entry) => ({ ...entry, checked: false as boolean })))
  const leftSelection = shallowRef<MarqueeIndex[]>([])
  const rightSelection = shallowRef<MarqueeIndex[]>([])

  function resize(next: MarqueeIndex[]) {
    const refusal = refusalOf(selected.value.length, next.length)
    if (refusal) warn(refusal)
    else selected.value = next
  }

  /** A group whose members are all taken can be selected like one of them. */
  const isNew = (entry: MarqueeIndex) => !('children' in entry) && !isAmong(selected.value, entry)

  function move(step: -1 | 1) {
    const moved = rightSelection.value.filter((entry) => isAmong(selected.value, entry))
    selected.value = shift(selected.value, moved, step)
  }

  return {
    ...useUnselected(tree, () => selected.value),
    selected,
    leftSelection,
    rightSelection,
    add: () => resize([...selected.value, ...leftSelection.value.filter(isNew)]),
    remove: () => resize(selected.value.filter((entry) => !isAmong(rightSelection.value, entry))),
    move,
  }
}
