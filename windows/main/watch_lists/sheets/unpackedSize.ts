const END = [0x50, 0x4b, 5, 6]

/** How many bytes the parts of a packed file say that they have; none for any other file. */
export function unpackedSize(bytes: Uint8Array) {
  const isEnd = (_: number, at: number) => END.every((byte, index) => bytes[at + index] === byte)
  const end = bytes.findLastIndex(isEnd)
  if (end < 0) return 0

  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length)
  const lengthAt = (at: number) => view.getUint16(at, true)
  let size = 0
  let at = view.getUint32(end + 16, true)
  for (let left = lengthAt(end + 10); left; left--) {
    size += view.getUint32(at + 24, true)
    at += 46 + lengthAt(at + 28) + lengthAt(at + 30) + lengthAt(at + 32)
  }
  return size
}
