/**
 * Loose checks of unknown values: IsNumber goes by what Number() makes of its input, so '12', ''
 * and true pass, while null and undefined are refused beforehand.
 */
export const IsObjectExist = (value: unknown): boolean => value !== undefined && value !== null

export const IsNumber = (value: unknown): boolean => IsObjectExist(value) && !isNaN(Number(value))

export const IsPlusNumber = (value: unknown): boolean => IsNumber(value) && Number(value) > 0

export const IsInteger = (value: unknown): boolean =>
  typeof value === 'number' && Number.isInteger(value)

export const IsBool = (value: unknown): boolean => value === true || value === false

export const IsString = (value: unknown): boolean => typeof value === 'string' && value !== ''
