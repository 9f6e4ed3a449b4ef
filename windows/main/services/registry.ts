import { ifAddMessageEventListener, isWeb } from '@/app_shell/flags'
import { useSharedSettings } from '../../settings/sharedSettings'
import { useAlerts } from '../alerts/useAlerts'
import { useFrameBridge } from '../browser/frameBridge'
import { useTabsForWindows } from '../browser/useTabsForWindows'
import { useDialogRequests } from '../dialogs/useDialogRequests'
import { useDownloads } from '../downloads/useDownloads'
import { useDemoPage } from '../embedded/useDemoPage'
import { usePageTopics } from '../embedded/usePageTopics'
import { useMessageNotify } from '../messages/useMessageNotify'
import { useScreenshots } from '../screenshot/useScreenshots'
import { useSession } from '../session/useSession'
import { useSelectedTab } from '../tabs/useSelectedTab'
import { useTabHistory } from '../tabs/useTabHistory'
import { useTabTopics } from '../topics/useTabTopics'
import { useTours } from '../tours/useTours'
import { useAwakeWizard } from '../wizard/useAwakeWizard'
import { useMainWindowHotkeys } from './hotkeys'
import { useKeysAhead } from './useKeysAhead'
import { useRefusedChoices } from './useRefusedChoices'
import { useSavingNotice } from './useSavingNotice'
import { useUnsavedChanges } from './useUnsavedChanges'
import { useUpdates } from './useUpdates'
import { useWindowKeys } from './useWindowKeys'
import { useZoom } from './useZoom'

/**
 * What works in the main window unseen. Each starts with the window and ends with it: what it holds, it gives back
 * in `onScopeDispose`.
 */
export const services: readonly (() => void)[] = [
  useSelectedTab,
  useTabTopics,
  usePageTopics,
  useDialogRequests,
  useAlerts,
  useUnsavedChanges,
  useSavingNotice,
  useRefusedChoices,
  useSession,
  useMessageNotify,
  useScreenshots,
  useTours,
  useTabHistory,
  useWindowKeys,
  useKeysAhead,
  useMainWindowHotkeys,
  useAwakeWizard,
  useZoom,
  useSharedSettings,
  useUpdates,
  useDownloads,
  useDemoPage,
  ...(isWeb ? [useTabsForWindows] : []),
  ...(ifAddMessageEventListener ? [useFrameBridge] : []),
]
