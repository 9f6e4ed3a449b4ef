export const ChartLanguage = { CN: 0, EN: 1 } as const

/** Indexed by the day of the week, Sunday first: keys of the text resource. */
export const ChartWeekdayKeys = ['周日', '周一', '周二', '周三', '周四', '周五', '周六'] as const
