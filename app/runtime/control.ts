import { desktop } from './desktop'

/** Lets the process that started this one answer file dialogs; only a run under test is started so. */
export function takeOrders() {
  if (!process.env.DEVUZUD_CONTROL || !process.send) return
  process.on('message', ({ dialogs }: { dialogs: string[] }) => {
    void desktop().then((shell) => shell.answerDialogs(() => dialogs))
  })
  // A test that was cut short leaves nothing running.
  process.on('disconnect', () => process.exit(1))
}
