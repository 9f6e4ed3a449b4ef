import type { OutputKind } from '../../types/indicator'

/** How an output is drawn, as its script says it. */
export interface Drawing {
  kind: OutputKind
  Color?: string
  LineWidth?: number
}

const kinds: Record<string, OutputKind> = {
  VOLSTICK: 'volumeStick',
  BONDVOLSTICK: 'bondVolumeStick',
  COLORSTICK: 'colorStick',
  CIRCLEDOT: 'dots',
}

const colors: Record<string, string> = {
  COLORRED: 'red',
  COLORGREEN: 'green',
}

/** Reads the words that follow an output; a word that says nothing about drawing changes nothing. */
export function readDrawing(words: readonly string[], kind: OutputKind = 'line'): Drawing {
  const drawing: Drawing = { kind }
  for (const word of words) {
    const width = /^LINETHICK(\d+)$/.exec(word)?.[1]
    if (kinds[word]) drawing.kind = kinds[word]
    else if (colors[word]) drawing.Color = colors[word]
    else if (width) drawing.LineWidth = Number(width)
  }
  return drawing
}
