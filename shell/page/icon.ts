import { readFile } from 'node:fs/promises'
import type { ShellPage } from '../types'

const SIZE = 64

const draw = (png: string) => `(async () => {
  const file = await (await fetch('data:image/png;base64,${png}')).blob()
  const size = { resizeWidth: ${SIZE}, resizeHeight: ${SIZE}, resizeQuality: 'high' }
  const canvas = new OffscreenCanvas(${SIZE}, ${SIZE}).getContext('2d')
  canvas.drawImage(await createImageBitmap(file, size), 0, 0)
  return [...new Uint32Array(canvas.getImageData(0, 0, ${SIZE}, ${SIZE}).data.buffer)]
})()`

/** A canvas has red in the lowest byte, a desktop blue. */
const swapped = (colour: number) =>
  ((colour & 0xff00ff00) | ((colour & 0xff) << 16) | ((colour >>> 16) & 0xff)) >>> 0

/** The picture of a file as desktops take it: width, height and the pixels. A page draws it. */
export async function readIcon(page: ShellPage, path: string): Promise<number[]> {
  const pixels = await page.evaluate<number[]>(draw(await readFile(path, 'base64')))
  return [SIZE, SIZE, ...pixels.map(swapped)]
}
