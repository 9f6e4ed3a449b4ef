export * from '@/dictionaries/curves/gaps'
export * from '@/dictionaries/curves/spline'
