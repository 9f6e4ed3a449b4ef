/** Where an overlaid security stands on its way to the screen. */
export const OverlayStatus = { Idle: 0, Requested: 1, Received: 2, Bound: 3 } as const

export type OverlayStatusId = (typeof OverlayStatus)[keyof typeof OverlayStatus]

export const UpDownFlag = { Equal: 0, Up: 1, Down: 2 } as const

/** Draw types of the main K-line. */
export const KLineDrawType = { Default: 0, CloseLine: 1, OHLC: 2, Candle: 3, Tower: 5 } as const

/** What a press with the mouse does in the main window. */
export const DragMode = { None: 0, Plain: 1, Select: 2, TouchCursor: 3 } as const

export const ChartOperatorId = {
  OP_SCROLL_LEFT: 1,
  OP_SCROLL_RIGHT: 2,
  OP_ZOOM_OUT: 3,
  OP_ZOOM_IN: 4,
  OP_GOTO_HOME: 5,
} as const
