/*
 * Derives an index's breadth, such as its risers, its fallers and its leading member, from the
 * sector source. One wrapper turns away whatever is no index or has no members, and a second one,
 * built upon it, also demands a price. The member count needs only the first.
 */
import { NO_VALUE } from '@/contract/security'
import { isIndex } from '../../market/security'
import { percent, round } from '../numbers'
import type { Fields, Read, Reading } from './reading'

/** Indices of currencies and bonds have no members that could be counted. */
const ofIndex =
  (read: (reading: Reading, members: number) => number): Read =>
  (reading) => {
    const { quote, source } = reading
    // False for what is no index and 0 for an index without members both end in NO_VALUE, so a
    // read function may divide by the count.
    const members = isIndex(quote.security) && source.sectors.membersOf(quote.security).length
    return members ? read(reading, members) : NO_VALUE
  }

/** Before the opening nobody knows who will rise. */
const ofOpenIndex = (read: (reading: Reading, members: number) => number) =>
  ofIndex((reading, members) => (reading.quote.hasPrice ? read(reading, members) : NO_VALUE))

/** What the members of an index do. */
export const memberFields: Fields = {
  rise_count: ofOpenIndex(({ quote, source }) => source.sectors.breadthOf(quote.security).rising),
  fall_count: ofOpenIndex(({ quote, source }) => source.sectors.breadthOf(quote.security).falling),
  rise_grp({ quote: { security }, source }) {
    const leader = isIndex(security) && source.sectors.breadthOf(security).leader
    return leader ? [leader.member.code, leader.member.name, round(leader.rise)].join() : ''
  },
  // Looked up at the time of the call, since memberFields does not exist yet while this entry is
  // being made.
  index_rise_trend: (reading) => memberFields.rise_count!(reading),
  index_fall_trend: (reading) => memberFields.fall_count!(reading),
  flat_number: ofOpenIndex(({ quote, source }) => source.sectors.breadthOf(quote.security).flat),
  member_count: ofIndex((_, members) => members),
  rise_rate: ofOpenIndex(({ quote, source }, members) =>
    percent(source.sectors.breadthOf(quote.security).rising, members),
  ),
}
