import { readFileSync } from 'node:fs'
import { crc32, deflateSync } from 'node:zlib'

export interface Screen {
  width: number
  height: number
  /** 0xRRGGBB each, line after line. */
  colours: Uint32Array
}

/** Reads the memory of a screen, which its server keeps in a file: a header, a table of colours, and the lines. */
export function readScreen(file: string): Screen {
  const content = readFileSync(file)
  const field = (index: number) => content.readUInt32BE(4 * index)
  const [width, height] = [field(4), field(5)]
  const start = field(0) + 12 * field(19)
  const lines = new Uint8Array(content.subarray(start, start + 4 * width * height))
  return { width, height, colours: new Uint32Array(lines.buffer).map((each) => each & 0xffffff) }
}

export const amountOf = (colour: number, { colours }: Screen) =>
  colours.reduce((amount, each) => amount + Number(each === colour), 0)

function chunk(name: string, content: Buffer) {
  const [length, sum] = [Buffer.alloc(4), Buffer.alloc(4)]
  const named = Buffer.concat([Buffer.from(name), content])
  length.writeUInt32BE(content.length)
  sum.writeUInt32BE(crc32(named))
  return Buffer.concat([length, named, sum])
}

/** The picture of a screen as a PNG file. */
export function pictureOf({ width, height, colours }: Screen) {
  const head = Buffer.from([0, 0, 0, 0, 0, 0, 0, 0, 8, 2, 0, 0, 0])
  head.writeUInt32BE(width)
  head.writeUInt32BE(height, 4)
  // Each line begins with the number of its filter, none.
  const lines = Buffer.alloc(height * (1 + 3 * width))
  colours.forEach((colour, index) => {
    const line = Math.floor(index / width)
    lines.writeUIntBE(colour, 3 * index + line + 1, 3)
  })
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', head),
    chunk('IDAT', deflateSync(lines, { level: 1 })),
    chunk('IEND', Buffer.alloc(0)),
  ])
}
