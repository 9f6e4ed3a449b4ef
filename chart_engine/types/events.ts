/** What a chart reports. A listener is kept under its id; a second one for the same id replaces the first. */
export const REDAROR_EVENT_ID = {
  RECV_KLINE_MATCH: 1,
  RECV_INDEX_DATA: 2,
  RECV_HISTROY_DATA: 3,
  RECV_TRAIN_MOVE_STEP: 4,
  CHART_STATUS: 5,
  BARRAGE_PLAY_END: 6,
  RECV_OVERLAY_INDEX_DATA: 7,
  DBCLICK_KLINE: 8,
  RECV_START_AUTOUPDATE: 9,
  RECV_STOP_AUTOUPDATE: 10,
  ON_CONTEXT_MENU: 11,
  ON_TITLE_DRAW: 12,
  ON_SELECT_RECT: 13,
  RECV_MINUTE_DATA: 14,
  ON_CLICK_INDEXTITLE: 15,
  RECV_KLINE_UPDATE_DATA: 16,
  ON_CLICK_DRAWPICTURE: 17,
  ON_FINISH_DRAWPICTURE: 18,
  ON_INDEXTITLE_DRAW: 19,
  ON_CUSTOM_VERTICAL_DRAW: 20,
  RECV_KLINE_MANUAL_UPDATE_DATA: 21,
  ON_SELECT_RECT_CLOSE: 22,
  ON_SELECT_RECT_STATICTISC_MENU: 23,
  DOWNLOAD_NEWDATA: 24,
  DRAW_TITLE: 25,
  ON_SELECT_SUBINDEX: 26,
  ON_DBCLICK_INDEXTITLE: 27,
  ON_DBCLICK_TREND_INDEXTITLE: 28,
  UPDATEOVERLAYDATA: 29,
  ON_CLICK_INDEX_KLINE_CLOSE: 30,
  ON_CLICK_INDEX_TREND_CLOSE: 31,
  ON_DBCLICK_CALLAUCTION: 32,
  ON_TICK_ZOOM: 33,
  ON_ENLARGE_INDEX: 34,
  ON_UNENLARGE_INDEX: 35,
  DRAW_INDEX_TITLE: 36,
  MOVE_TO_EXRIGHTS_INFO: 37,
  DRAW_PICTURE_STORAGE_CALLBACK: 38,
  DRAW_PICTURE_EDITOR_CALLBACK: 39,
  ON_SPREADCHART_ZOOM: 40,
  ON_SPREADCHARTDATA_CHANGE: 41,
  TRANSFER_ZOOMINDEX: 42,
  ON_DYNAMICTITLE_DRAW: 43,
  CHANGE_INTERVALSTATISTICS_TIME: 44,
  ON_CUSTOM_ICON_MOUSEMOVE: 45,
  ON_CUSTOM_ICON_MOUSEDOWN: 46,
  ON_OVERLAY_DEL: 47,
  SIMILAR_MASK_POINT: 48,
  IsMouseOnChart: 49,
  ON_KLINE_FRAME_FINISH: 50,
  ON_KLINE_TOOLBAR_RANGE_CHANGE: 51,
  ON_KLINE_TOOLBAR_LOCK_CHANGE: 52,
  ON_KLINE_TOOLBAR_EXPORT: 53,
  ON_KLINE_TOOLBAR_CUSTOM_RANGE_REMOVE: 54,
  /** An entry of the menu of a selected interval was chosen. */
  ON_SELECT_RECT_COMMAND: 55,
  /** Other points are on screen than at the last draw. */
  ON_VIEW_MOVED: 60,
  /** An indicator adds up all bars: the older ones are wanted, though nobody may look at them. */
  DOWNLOAD_ALLDATA: 61,
} as const

export type ChartEventId = (typeof REDAROR_EVENT_ID)[keyof typeof REDAROR_EVENT_ID]

/** The payloads differ from event to event, so a listener names its own. */
export type ChartEventCallback = (...payload: never[]) => void

export interface EventRecord {
  event: ChartEventId
  callback: ChartEventCallback
}

export interface EventRegistration {
  Callback: ChartEventCallback
  Source: EventRecord
}
