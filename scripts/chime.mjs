// Writes the sound of a price alert, two rising notes of a bell: node scripts/chime.mjs
import { writeFileSync } from 'node:fs'

const RATE = 16_000
const SECONDS = 0.9
const notes = [
  { from: 0, pitch: 880 },
  { from: 0.16, pitch: 1318.5 },
]

function ring(time, pitch) {
  if (time < 0) return 0
  const turn = 2 * Math.PI * pitch * time
  // Rising within 4 ms, it begins without a click.
  const loudness = Math.min(1, time / 0.004) * Math.exp(-7 * time)
  return loudness * (Math.sin(turn) + 0.25 * Math.sin(2 * turn))
}

const samples = Buffer.alloc(RATE * SECONDS * 2)
for (let i = 0; i < RATE * SECONDS; i++) {
  const level = notes.reduce((sum, { from, pitch }) => sum + ring(i / RATE - from, pitch), 0)
  samples.writeInt16LE(Math.round(level * 14_000), 2 * i)
}

function whole(value, bytes) {
  const written = Buffer.alloc(bytes)
  written.writeUIntLE(value, 0, bytes)
  return written
}

function chunk(name, ...parts) {
  const body = Buffer.concat(parts)
  return Buffer.concat([Buffer.from(name), whole(body.length, 4), body])
}

// Uncompressed, one channel; samples and bytes a second; bytes and bits a sample.
const format = [
  whole(1, 2),
  whole(1, 2),
  whole(RATE, 4),
  whole(2 * RATE, 4),
  whole(2, 2),
  whole(16, 2),
]

writeFileSync(
  new URL('../windows/main/alerts/chime.wav', import.meta.url),
  chunk('RIFF', Buffer.from('WAVE'), chunk('fmt ', ...format), chunk('data', samples)),
)
