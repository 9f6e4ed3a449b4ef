import type { NativeActionRequest } from '@/contract/services/platform'
import { useOptionalsStore } from '../store/optionals'
import { useQuotesStore } from '../store/quotes'
import { zuf } from '../zuf'

const CREATED = 5
const REFUSED = 2

/** A page of our own servers asks for a new list: its name, and the vendor's codes of its securities. */
async function createList({ target, params }: NativeActionRequest): Promise<number> {
  const optionals = useOptionalsStore()
  const name = String(target ?? '')
  const isTaken = Object.values(optionals.data).some((group) => group.name === name)
  if (!name || isTaken) return REFUSED
  try {
    const codes = (params as { sector?: string[] })?.sector ?? []
    const items = codes.length ? await zuf.api.fin.plate.getSecurityByGilCode(codes) : []
    await optionals.addGroup({ groupName: name, items })
    return CREATED
  } catch {
    return REFUSED
  }
}

/** Answers what embedded pages ask of the watch lists. */
export function answerWatchListRequests() {
  const { platform } = zuf.api
  void platform.subscribe('newSector', (request) => {
    void createList(request).then((answer) => platform.publish(`newSector-${request.uuid}`, answer))
  })
  void platform.subscribe('openIndividualManager', () =>
    useQuotesStore().setShowNewPlate({ newPlateShow: false }),
  )
}
