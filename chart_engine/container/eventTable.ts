import type { ChartEventId, EventRecord, EventRegistration } from '../types'

type Listener = (...payload: unknown[]) => unknown

/** The listeners of a chart, at most one for each event. */
export class EventTable extends Map<ChartEventId, EventRegistration> {
  register(record: EventRecord): void {
    if (!record.event || !record.callback) return
    this.set(record.event, { Callback: record.callback, Source: record })
  }

  /** Answers what the listener answers. */
  fire(id: ChartEventId, ...payload: unknown[]): unknown {
    const registration = this.get(id)
    return registration && (registration.Callback as Listener)(...payload)
  }

  /** Fires an event whose listener gets its own registration first. */
  fireWithRegistration(id: ChartEventId, data: unknown, source: unknown): void {
    const registration = this.get(id)
    if (registration) (registration.Callback as Listener)(registration, data, source)
  }
}
