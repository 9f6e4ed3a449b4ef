import { Feature } from '@/dictionaries/features'
/** What tells one kind of twin shares from the other. */
export interface Comparison {
  name: string
  /** The flag of an A share that has such a twin. */
  special_marker: number
  /** What the servers call the twin. */
  filter: 'H' | 'B'
  /** Begins the names of the twin's fields. */
  comparePrefix: string
  category: number
  /** The kind of the twin's chart. */
  type: number
  /** What usage records know the view by, and what begins the names of its events. */
  featureType: number
  prefixName: string
}

export const withHShares: Comparison = {
  name: 'AH股对比',
  special_marker: 256,
  filter: 'H',
  comparePrefix: 'h_',
  category: 1023,
  type: 1,
  featureType: Feature.AhPairs,
  prefixName: 'ah_compare',
}

export const withBShares: Comparison = {
  name: 'AB股对比',
  special_marker: 512,
  filter: 'B',
  comparePrefix: 'b_',
  category: 1024,
  type: 2,
  featureType: Feature.AbPairs,
  prefixName: 'ab_compare',
}
