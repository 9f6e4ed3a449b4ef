import { base64Decode, base64Encode } from '../utils/base64Utils'
import { logFailure } from '../utils/logFailure'

export const encodeBody = (body: unknown) => base64Encode(JSON.stringify(body))

/** Nothing for a record that cannot be read: it is left as it is, for whoever can. */
export function decodeBody<Body>({ id, value }: { id: string; value: string }): Body | undefined {
  if (!value) return undefined
  try {
    return JSON.parse(base64Decode(value)) as Body
  } catch (error) {
    logFailure(`User record ${id} cannot be read`, error)
  }
}
