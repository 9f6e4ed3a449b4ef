import { isHQ } from '@/app_shell/flags'

/** Loading the client starts the worker. */
export const loadSearchWorker = () => import('../native/search/workerClient')

/** Hands the search worker the page's lists anew; only a build with native quotes has one. */
export function updateWorkerData() {
  if (isHQ) void loadSearchWorker().then((client) => client.updateWorkerData())
}
