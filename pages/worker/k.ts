// A worker for the arithmetic of charts and boards. No screen starts it at present.
import { calculate, type CalculationRequest } from './calculations'

addEventListener('message', ({ data: request }: MessageEvent<CalculationRequest>) =>
  postMessage({ data: calculate(request), id: request.id }),
)
