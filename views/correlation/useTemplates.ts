/*
 * Holds the correlation templates, the index of the current one and the draw type in a single
 * record, from which all the computed values are derived. Changes go through `save`, which updates
 * the record in memory and then the stored value. The two can differ: memory keeps edits to
 * built-in templates, while the stored copy gets the built-ins put back in place.
 */
import { computed, shallowRef } from 'vue'
import { useStored } from '@/app_shell/storage/useStored'
import { builtInTemplates, newTemplate, type CorrelationTemplateEntry } from './templates'

interface CorrelationAnalysisRecord {
  tabData: CorrelationTemplateEntry[]
  tabIndex: number
  drawType: number
}

const defaults: CorrelationAnalysisRecord = { tabData: builtInTemplates, tabIndex: 0, drawType: 1 }

/**
 * Relies on the built-ins filling the first places of `tabData`. With three built-ins and five
 * tabs, the first three are replaced and the last two are kept.
 */
const withFreshBuiltIns = (record: CorrelationAnalysisRecord) => ({
  ...record,
  tabData: [...builtInTemplates, ...record.tabData.slice(builtInTemplates.length)],
})

/** The templates and the current one. What the user changes in a built-in one lasts as long as the view. */
export function useTemplates() {
  const stored = useStored('correlationAnalysis', defaults, { isWork: true })
  const record = shallowRef(withFreshBuiltIns(stored.value))

  function save(changes: Partial<CorrelationAnalysisRecord>) {
    record.value = { ...record.value, ...changes }
    stored.value = withFreshBuiltIns(record.value)
  }

  const all = () => record.value.tabData
  // An index with no template behind it reads as 0, which also covers the -1 that `remove` saves
  // after deleting the first tab.
  const index = computed(() => (all()[record.value.tabIndex] ? record.value.tabIndex : 0))
  // The spread over an empty new template supplies any field that an entry lacks.
  const current = computed(() => ({ ...newTemplate(''), ...all()[index.value] }))

  return {
    index,
    current,
    tabs: computed(() =>
      all().map(({ name }, index) => ({ name, isBuiltIn: index < builtInTemplates.length })),
    ),
    drawType: computed(() => record.value.drawType),
    save,
    edit: (changes: Partial<CorrelationTemplateEntry>) =>
      save({ tabData: all().with(index.value, { ...current.value, ...changes }) }),
    // The length before the addition is the position of the added template, so it becomes the
    // current one.
    add: (template: CorrelationTemplateEntry) =>
      save({ tabData: [...all(), template], tabIndex: all().length }),
    remove: () => save({ tabData: all().toSpliced(index.value, 1), tabIndex: index.value - 1 }),
  }
}
