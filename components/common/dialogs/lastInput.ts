let isKey = false
// Not every script that imports this has a window.
globalThis.addEventListener?.('keydown', () => (isKey = true), true)
globalThis.addEventListener?.('pointerdown', () => (isKey = false), true)

/** Whether the user has used the keyboard last, and so goes on by it. */
export const wasKey = () => isKey
