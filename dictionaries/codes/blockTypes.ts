/** What the kinds of sectors are called, by their type with its market. */
export const blockTypeNames: Readonly<Partial<Record<string, string>>> = {
  'XBHS.ZS': '指数',
  'XBHS.ZJHHY': '证监会行业',
  'XBHS.HY': '行业',
  'XBHS.GN': '概念',
  'XBHS.DY': '地域',
  'VEPUHS.ZZZSHY2016B': '中证指数行业',
  'VEPUHS.ZXHY': '中信行业',
  'VEPUHS.ZSCF': '指数成份',
  'VEPUHS.ZJHHY2012ZBPL': '证监会行业',
  'VEPUHS.ZJHHY2012': '证监会行业',
  'VEPUHS.SWHY2014': '申万行业',
  'VEPUHS.SC': '市场',
  'VEPUHS.JYDY': 'Nimbar地域',
  'VEPUHS.HY': 'SSE行业',
  'VEPUHS.GN': '概念',
  'VEPUHS.DY': '地域',
}

export const blockTypeName = (type: string) => blockTypeNames[type] ?? '其他'
