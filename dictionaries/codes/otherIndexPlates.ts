/*
 * Gives the families of stock indices their fixed sub-plates, looked up by the family's plate id.
 * Most families are built from short tuples: indexFamily turns each into a plate through subPlate,
 * then appends one plate that joins their numbers and blocks. Hang Seng is written out by hand, as
 * its single plate has another parent and is looked up as a plate.
 */
import type { PlateId } from './plates'

/** A fixed sub-plate of a family of stock indices. */
export interface OtherIndexPlate {
  category: number
  /**
   * A list in the plate that joins a family and a single id elsewhere, so readers must handle
   * both.
   */
  sectornum: PlateId | PlateId[]
  sectorname: string
  /** The initials of its pinyin. */
  chilspelling: string
  /** Empty where the plate has none; several are joined by ",". */
  blockcode: string
  /**
   * Usually the key of the family, but 14 for the entry under 1701010, so don't use it to find the
   * way back to the key.
   */
  parentsectornum: PlateId
  isAbleSort: boolean
  crossmarket?: number
  /** Whether the members are looked up as a plate's. */
  isQueryPlate?: boolean
}

type Group = 'size' | 'industry' | 'style' | 'theme' | 'strategy' | 'composite'

/**
 * The Record type demands a caption and initials for each Group, so a new group fails to compile
 * until it is named here.
 */
const groups: Record<Group, readonly [name: string, initials: string]> = {
  size: ['规模指数', 'GMLZS'],
  industry: ['行业指数', 'HYLZS'],
  style: ['风格指数', 'FGLZS'],
  theme: ['主题指数', 'ZTLZS'],
  strategy: ['策略指数', 'CLLZS'],
  composite: ['综合指数', 'ZHLZS'],
}

type Member = readonly [group: Group, plate: number, block: string]

/**
 * Spreading an empty string adds no fields, so a plate without a block has no crossmarket at all.
 */
const subPlate = (family: number, [group, plate, block]: Member): OtherIndexPlate => ({
  category: 3,
  sectornum: plate,
  sectorname: groups[group][0],
  chilspelling: groups[group][1],
  blockcode: block,
  parentsectornum: family,
  isAbleSort: false,
  ...(block && { crossmarket: 2 }),
})

/** The plates of a family, and one that joins them all. */
const indexFamily = (family: number, members: Member[], onlyInAll: Member[] = []) => {
  // Members in onlyInAll get no plate of their own: CSI shows five sub-plates, yet its joined
  // plate covers six, 1701003016 included.
  const all = [...members, ...onlyInAll]
  // An empty block becomes [] and vanishes in flatMap, which avoids a stray comma: "A", "" and "B"
  // give "A,B". The joined blocks may thus be fewer than the numbers, so don't pair them by
  // position.
  return [
    ...members.map((member) => subPlate(family, member)),
    {
      category: 3,
      sectornum: all.map(([, plate]) => plate),
      sectorname: '所有指数',
      chilspelling: 'SYZS',
      blockcode: all.flatMap(([, , block]) => block || []).join(','),
      parentsectornum: family,
      isAbleSort: false,
      crossmarket: 2,
    },
  ]
}

/** By the plate id of the family. */
export const otherIndexPlate: Readonly<Partial<Record<PlateId, readonly OtherIndexPlate[]>>> = {
  // Shanghai exchange
  1701001: indexFamily(1701001, [
    ['size', 1701001014001, 'X07438.XI'],
    ['industry', 1701001015001, 'X07441.XI'],
    ['style', 1701001012001, 'X07432.XI'],
    ['theme', 1701001013001, 'X07435.XI'],
    ['strategy', 1701001011001, 'X07429.XI'],
    ['composite', 1701001010001, 'X07426.XI'],
  ]),
  // Shenzhen exchange
  1701002: indexFamily(1701002, [
    ['size', 1701002019001, 'X07469.XI'],
    ['industry', 1701002014001, 'X07452.XI'],
    ['style', 1701002017001, 'X07463.XI'],
    ['theme', 1701002018001, 'X07466.XI'],
    ['strategy', 1701002016001, 'X07460.XI'],
    ['composite', 1701002013001, 'X07450.XI'],
  ]),
  // CSI
  1701003: indexFamily(
    1701003,
    [
      ['size', 1701003008, 'X07477.XI'],
      ['industry', 1701003003, 'X07473.XI'],
      ['style', 1701003006, 'X07475.XI'],
      ['theme', 1701003007, 'X07476.XI'],
      ['strategy', 1701003005, 'X07474.XI'],
    ],
    [['composite', 1701003016, 'X07472.XI']],
  ),
  // CNI
  1701026: indexFamily(1701026, [
    ['size', 1701026006, 'X07556.XI'],
    ['industry', 1701026001, 'X07551.XI'],
    ['style', 1701026004, 'X07554.XI'],
    ['theme', 1701026005, 'X07555.XI'],
    ['strategy', 1701026003, 'X07553.XI'],
    ['composite', 1701026016, ''],
  ]),
  // Hang Seng
  1701010: [
    {
      category: 3,
      sectornum: 1405,
      sectorname: '所有指数',
      chilspelling: 'SYZS',
      blockcode: '',
      parentsectornum: 14,
      isAbleSort: false,
      crossmarket: 1,
      isQueryPlate: true,
    },
  ],
}
