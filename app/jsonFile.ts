/** Reads a JSON file that somebody has written: some editors begin it with a byte order mark, which is not JSON. */
export const parseFile = (bytes: Uint8Array): unknown => JSON.parse(new TextDecoder().decode(bytes))
