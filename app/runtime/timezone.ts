/** "UTC+8"; the plus sign stays west of Greenwich, too: "UTC+-5". */
export const timezoneText = (minutesWest: number) => `UTC+${-minutesWest / 60}`
