export interface HttpRequest {
  Url: string
  Type: 'POST' | 'GET'
  Data?: Record<string, unknown>
}

/** The engine sends nothing by itself. A host that wants outside data in its chart hands in one of these, or both. */
export interface RequestHost {
  /** Sees a request first. It may answer it, and then sets the request's `PreventDefault`. */
  NetworkFilter?(request: { Name: string; Explain: string }, answer: (reply: unknown) => void): void
  /** Sends what the filter has left, and answers the JSON of the reply. */
  HttpRequest?(request: HttpRequest): Promise<unknown>
}
