/** Price adjustment by id: none, forward, backward. */
export const RIGHT_NAMES = ['不复权', '前复权', '后复权'] as const
