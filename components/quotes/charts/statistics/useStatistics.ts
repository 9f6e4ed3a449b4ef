import { shallowReactive, shallowRef } from 'vue'
import type { IntervalSelection, StatisticsModalState } from '../hub/types'
import { intervalDates } from './intervalFigures'

/** What a chart and the dialog of its statistics share. Both get `state`, and each its own listeners. */
export function useStatistics() {
  const selection = shallowRef<IntervalSelection>()
  const state = shallowReactive({
    modalData: { visible: false } as StatisticsModalState,
    startDate: '',
    endDate: '',
  })

  const dateEvents = {
    changeStartDate: (date: string) => (state.startDate = date),
    changeEndDate: (date: string) => (state.endDate = date),
  }
  return {
    selection,
    state,
    chartEvents: {
      ...dateEvents,
      /** The dates are always those of the borders, so a refused one has something to go back to. */
      selectData(selected: IntervalSelection) {
        selection.value = selected
        const [start, end] = selected.type === 'kline' ? intervalDates(selected) : ['', '']
        Object.assign(state, { startDate: start, endDate: end })
      },
      changeStaticticsModalVisible: (modal: StatisticsModalState) => (state.modalData = modal),
    },
    dialogEvents: {
      ...dateEvents,
      changeModalVisible: (visible: boolean) => (state.modalData = { ...state.modalData, visible }),
    },
  }
}
