import { computed, ref, shallowRef, watch } from 'vue'
import { defaultTabName, type ArbitrageTemplate } from '@/app_shell/records/arbitrageConfig'
import { arbitrageTemplateService as service } from '@/app_shell/records/arbitrageTemplates'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { inTurn } from '@/app_shell/utils/inTurn'
import type { TemplateTab } from '@/components/analysis/templates'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { useLoad } from '@/components/common/load/useLoad'
import { useListener } from '@/components/common/useListener'
import type { SpreadConfig } from './config'

const track = (operation_type: string, template_name: string) =>
  void usageTracker.trackEventTemplateOperation({
    eventName: 'arbitrage_analyze_template',
    operation_type,
    template_name,
  })

const indexOf = (id: string) => service.getData().findIndex((template) => template.id === id)

/** The user's templates of spreads, one of which is the current one. What cannot be written stays as it was. */
export function useArbitrageTemplates() {
  const templates = shallowRef<readonly ArbitrageTemplate[]>([])
  const currentId = ref('')
  /** What the current template held when it was selected. */
  const stored = shallowRef<SpreadConfig>()
  let lastAsked: SpreadConfig | undefined

  const current = computed(() => templates.value.findIndex(({ id }) => id === currentId.value))
  const tabs = computed(() =>
    templates.value.map(({ id, name }) => ({ id, name, isBuiltIn: defaultTabName.includes(name) })),
  )

  function select(index: number) {
    templates.value = service.getData()
    const { id, name, config } = templates.value[Math.max(0, index)]!
    service.selectTab(name)
    currentId.value = id
    stored.value = { ...config }
  }

  const { data, state, reload } = useLoad(() => 'templates', service.getArbitrage)
  watch(data, (all) => all && select(all.findIndex(({ name }) => name === all[0]!.config.active)))

  /** One after the other: a save that overtook a new name would bring the old one back. */
  const inOrder = inTurn((work: () => Promise<unknown>) => work())
  async function write<T>(action: string, work: () => Promise<T | false>) {
    const answer = (await inOrder(work)) as T | false
    templates.value = service.getData()
    if (!answer) showMessageBox({ message: `模板${action}失败，请稍后重试。` })
    return answer
  }

  async function add(action: string, work: () => Promise<ArbitrageTemplate | false>) {
    const added = await write(action, work)
    if (added) select(indexOf(added.id))
  }

  useListener(window, 'beforeunload', () => void service.updateAllTabs())

  return {
    tabs,
    current,
    stored,
    state,
    reload,
    select,

    /** Answers the id under which the spread is asked for. */
    async save(config: SpreadConfig, isPressed: boolean) {
      lastAsked = config
      const id = currentId.value
      const isSaved = await write('保存', async () => {
        const name = service.getData()[indexOf(id)]?.name
        // A look at a built-in template must not give the user's own ones its period and dates.
        if (!name || (!isPressed && defaultTabName.includes(name))) return true
        const { active } = service.commonParam
        return service.updateArbitrage(id, name, { ...config, active })
      })
      // A terminal that is closed signs out at once, too soon for any saving.
      if (isSaved) void write('保存', service.updateChangedTabs)
      return id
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
      const isRenamed = await write('重命名', () => service.renameTab(indexOf(id), name))
      if (!isRenamed || id !== currentId.value) return
      service.selectTab(name)
      await write('保存', service.updateChangedTabs)
    },

    async remove({ id = '', name }: TemplateTab) {
      track('删除', name)
      const index = templates.value.findIndex((template) => template.id === id)
      // Who asked twice has had it deleted already.
      const isGone = await write(
        '删除',
        async () => indexOf(id) < 0 || service.deleteTab(indexOf(id)),
      )
      if (isGone && id === currentId.value) select(index - 1)
    },
  }
}
