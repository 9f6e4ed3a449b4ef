// Takes the selected indices out of the picker's tree.
import { pickClone } from '../moves'

export interface PickRequest {
  target: unknown
  selectedNode: { id: number }[]
}

addEventListener('message', ({ data }: MessageEvent<PickRequest>) =>
  postMessage(pickClone(data.target, data.selectedNode)),
)
