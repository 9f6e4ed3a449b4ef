// Runs in every frame of a guest, among the page's own scripts: only there is it known what they stop.
import { followStoppedKeys } from './engineKeys'

followStoppedKeys()
