import { IsDayPeriod, IsMinutePeriod } from '../constants/periods'

interface PageState {
  /** Older bars may be added. */
  Enable: boolean
  /** The last page was empty: there is nothing older. */
  IsEnd: boolean
  Status: number
}

const closed = (): PageState => ({ Enable: false, IsEnd: false, Status: 0 })

/** Whether older bars are wanted, on their way, or at their end. */
export class OlderBarRequests {
  readonly state = { Day: closed(), Minute: closed() }
  private isWaiting = false
  private isAllAsked = false

  /** Asks once until an answer comes. */
  ask(send: () => void): void {
    if (this.isWaiting) return
    this.isWaiting = true
    send()
  }

  /** Asks for all older bars, once for each history. */
  askForAll(send: () => void): void {
    if (this.isWaiting || this.isAllAsked) return
    this.isAllAsked = true
    this.ask(send)
  }

  /** Whether a page of a period could be asked for now. */
  canAsk(period: number): boolean {
    const state = this.stateOf(period)
    return !this.isWaiting && state !== null && state.Enable && !state.IsEnd
  }

  /** An answer came: the state of its period, when bars may be added to it. */
  answered(period: number): PageState | null {
    this.isWaiting = false
    const state = this.stateOf(period)
    return state?.Enable && !state.IsEnd ? state : null
  }

  private stateOf(period: number): PageState | null {
    if (IsMinutePeriod(period, true)) return this.state.Minute
    return IsDayPeriod(period, true) ? this.state.Day : null
  }

  /** After a new history everything is open again. */
  reset(): void {
    this.isWaiting = this.isAllAsked = false
    for (const state of Object.values(this.state)) Object.assign(state, { IsEnd: false, Status: 0 })
  }
}
