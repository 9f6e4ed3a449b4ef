import { onScopeDispose } from 'vue'
import { logFailure } from '@/app_shell/utils/logFailure'
import { zuf } from '@/app_shell/zuf'
import { useUpdateCheck } from '../../login/update/useUpdateCheck'
import { openDialog } from '../dialogs/openDialog'

/** The first minute belongs to the user's work. */
const CHECK_AFTER = 60_000

const install = () => void zuf.api.updater.install({ isRestart: true, isSilent: true })

/** Fetches a newer version while the user works. */
export function useUpdates() {
  const { checkVersion, downloadUpdate } = useUpdateCheck()

  async function update() {
    const found = await checkVersion()
    // An update that must be installed waits for the next sign-in.
    if (found?.mode !== 'normal' && found?.mode !== 'silent') return
    await downloadUpdate()
    if (found.mode === 'normal') await openDialog('update', { visiable: true, onConfirm: install })
  }

  const timer = setTimeout(
    () => void update().catch((error) => logFailure('No update', error, 'warn')),
    CHECK_AFTER,
  )
  onScopeDispose(() => clearTimeout(timer))
}
