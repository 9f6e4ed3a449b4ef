/** The country list of the user-information form; only China offers its regions. */
const regionNames = `
  110000 北京市 120000 天津市 130000 河北省 140000 山西省 150000 内蒙古自治区 210000 辽宁省 220000 吉林省
  230000 黑龙江省 310000 上海市 320000 江苏省 330000 浙江省 340000 安徽省 350000 福建省 360000 江西省
  370000 山东省 410000 河南省 420000 湖北省 430000 湖南省 440000 广东省 450000 广西壮族自治区 460000 海南省
  500000 重庆市 510000 四川省 520000 贵州省 530000 云南省 540000 西藏自治区 610000 陕西省 620000 甘肃省
  630000 青海省 640000 宁夏回族自治区 650000 新疆维吾尔自治区
`
const countryNames = `
  156 中国 344 中国香港 446 中国澳门 158 中国台湾 702 新加坡 392 日本 410 韩国 840 美国 826 英国 276 德国
  250 法国 756 瑞士 036 澳大利亚 124 加拿大
`

/**
 * Each match is digits, one space and a run without spaces, so line breaks between entries don't
 * matter. Codes stay strings: 036 keeps its leading zero.
 */
const pairs = (text: string) =>
  [...text.matchAll(/(\d+) (\S+)/g)].map(([, code = '', name = '']) => ({ code, name }))

/**
 * For 156 the region text is parsed into province; other countries get an empty list there.
 */
export const countries = pairs(countryNames).map((country) => ({
  ...country,
  province: country.code === '156' ? pairs(regionNames) : [],
}))
