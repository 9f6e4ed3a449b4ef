/*
 * Keeps a selection over the list of templates that the service holds, and passes the user's
 * changes on to that service. The selection is an id, from which the index is derived, so it
 * survives a list that changes order. When the id is no longer in the list, a watcher picks
 * another template. Creating and copying select the result by the id that the service answers
 * with, while a failed write shows a message and leaves the selection alone.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { defaultTabName } from '@/app_shell/records/arbitrageConfig'
import { arbitrageTemplateService as service } from '@/app_shell/records/arbitrageTemplates'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import type { TemplateTab } from '@/components/analysis/templates'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { useLoad } from '@/components/common/load/useLoad'
import type { SpreadConfig } from './config'

/**
 * Sent before the write is tried, so failed attempts are reported too.
 */
const track = (operation_type: string, template_name: string) =>
  void usageTracker.trackEventTemplateOperation({
    eventName: 'arbitrage_analyze_template',
    operation_type,
    template_name,
  })

/** The user's templates of spreads, one of which is the current one. What cannot be written stays as it was. */
export function useArbitrageTemplates() {
  const currentId = ref('')
  /** What the current template held when it was selected. */
  const stored = shallowRef<SpreadConfig>()
  // What copy duplicates: the config last shown or last handed to save.
  let lastAsked: SpreadConfig | undefined

  const { data, state, reload } = useLoad(() => 'templates', service.getArbitrage)
  // The loaded data only tells that the service is ready; the list itself is read from the
  // service.
  const templates = computed(() => (data.value ? service.getData() : []))
  // A template that the service did not have yet was known by its name.
  const indexOf = (key: string) =>
    templates.value.findIndex(({ id, name }) => [id, name].includes(key))
  // It is -1 while the id is not in the list, which the watcher below relies on.
  const current = computed(() => indexOf(currentId.value))
  const tabs = computed(() =>
    templates.value.map(({ id, name }) => ({ id, name, isBuiltIn: defaultTabName.includes(name) })),
  )

  function show(index: number) {
    // An index of -1 falls back to the first template, so the list must not be empty.
    const { id, config } = templates.value[Math.max(0, index)]!
    currentId.value = id
    stored.value = lastAsked = { ...config }
  }

  function select(index: number) {
    show(index)
    // Read through the new id, not through the index, which may be -1.
    void service.selectTab(templates.value[current.value]!.name)
  }

  // The current one may also be deleted elsewhere: the one before it takes its place.
  watch(templates, (all, before) => {
    if (!all.length || current.value >= 0) return
    // On the first load nothing is found in the old list, and the template that the first one's
    // config names as active is shown. If the template at 2 vanishes, 1 is selected; if 0 does, -1
    // ends at the new first one.
    const index = before.findIndex(({ id }) => id === currentId.value)
    if (index < 0) show(indexOf(all[0]!.config.active))
    else select(index - 1)
  })

  async function write<T>(action: string, work: () => Promise<T | false>) {
    const answer = await work()
    if (!answer) showMessageBox({ message: `模板${action}失败，请稍后重试。` })
    return answer
  }

  async function add(action: string, work: () => Promise<string | false>) {
    const id = await write(action, work)
    if (id) select(indexOf(id))
  }

  return {
    tabs,
    current,
    stored,
    state,
    reload,
    select,
    /** Nothing until the service has the template. */
    recordId: computed(() => {
      // Without a current template both are undefined, which also gives nothing.
      const { id, name } = templates.value[current.value] ?? {}
      return id === name ? undefined : id
    }),

    async save(config: SpreadConfig) {
      // Set before the write, so a copy has this config even if saving fails. The stored one stays
      // as it was when selected.
      lastAsked = config
      await write('保存', () => service.updateArbitrage(currentId.value, config))
    },

    create(name: string) {
      track('新建', name)
      return add('新建', () => service.addTab(name))
    },

    copy(name: string) {
      track('复制为', name)
      const config = lastAsked!
      return add('复制', () => service.copyTab({ name, config }))
    },

    async rename(name: string, { id = '' }: TemplateTab) {
      track('重命名', name)
      const isRenamed = await write('重命名', () => service.renameTab(id, name))
      // The service knows the selected tab by name, so it must be told the new one.
      if (isRenamed && id === currentId.value) await service.selectTab(name)
    },

    async remove({ id = '', name }: TemplateTab) {
      track('删除', name)
      // Selects nothing itself: once the list lacks the current template, the watcher moves on.
      await write('删除', () => service.deleteTabById(id))
    },
  }
}
