/** What curves are computed with, under one roof. @public */

export * from '@/dictionaries/curves/gaps'
export * from '@/dictionaries/curves/spline'
