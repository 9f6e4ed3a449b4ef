import { createHash, randomBytes, randomUUID } from 'node:crypto'
import type { Storage } from '../storage'

export type TokenKind = 'access' | 'refresh'

export interface Token {
  kind: TokenKind
  session: string
  userId: string
  /** Milliseconds since 1970. */
  expires: number
  /** The user has signed in elsewhere or signed out. */
  ended: number
}

export interface TokenPair {
  access_token: string
  refresh_token: string
  /** Seconds. */
  expires_in: number
}

export interface SignIn {
  userId: string
  /** The program, such as the terminal of one system or the one in a browser. */
  platformType: string
  /** Whoever comes from an address is signed in, so such a sign-in ends no other, and no other ends it. */
  isShared?: boolean
}

/** What the forced-logout socket says when a sign-in ends from outside. */
export type EndReason = 'CK0001' | 'CK0002'

const refreshLifetime = 30 * 24 * 3600

const hashOf = (token: string) => createHash('sha256').update(token).digest('hex')

export type Sessions = ReturnType<typeof createSessions>

/**
 * Sign-ins and their tokens. They outlive the process, as a terminal may come back with a stored
 * sign-in; the file holds hashes only.
 */
export function createSessions(storage: Storage, accessLifetime: number) {
  const known = new Map<string, Token>()
  const endListeners = new Set<(session: string, reason: EndReason) => void>()

  const insert = storage.prepare(
    `INSERT INTO token (hash, kind, session, userId, expires)
     VALUES (@hash, @kind, @session, @userId, @expires)`,
  )
  const select = storage.prepare('SELECT * FROM token WHERE hash = ?')
  const insertSignIn = storage.prepare(
    `INSERT INTO sign_in (session, userId, platformType, isShared, time)
     VALUES (@session, @userId, @platformType, @isShared, @time)`,
  )
  const selectSessions = storage.prepare(
    'SELECT DISTINCT session FROM token WHERE userId = ? AND session <> ? AND ended = 0',
  )
  const selectReplaced = storage.prepare(
    `SELECT DISTINCT session FROM token JOIN sign_in USING (session)
     WHERE token.userId = ? AND ended = 0 AND platformType = ? AND NOT isShared`,
  )
  const markEnded = storage.prepare('UPDATE token SET ended = 1 WHERE session = ?')
  storage.prepare('DELETE FROM token WHERE expires < ?').run(Date.now() - refreshLifetime * 1000)

  function issue(kind: TokenKind, session: string, userId: string, lifetime: number): string {
    const text = randomBytes(24).toString('base64url')
    const token = { kind, session, userId, expires: Date.now() + lifetime * 1000, ended: 0 }
    insert.run({ hash: hashOf(text), ...token })
    known.set(text, token)
    return text
  }

  const issuePair = (session: string, userId: string): TokenPair => ({
    access_token: issue('access', session, userId, accessLifetime),
    refresh_token: issue('refresh', session, userId, refreshLifetime),
    expires_in: accessLifetime,
  })

  function find(text: string): Token | undefined {
    const held = known.get(text)
    if (held) return held
    const stored = text ? (select.get(hashOf(text)) as Token | undefined) : undefined
    if (stored) known.set(text, stored)
    return stored
  }

  function end(session: string) {
    markEnded.run(session)
    for (const token of known.values()) if (token.session === session) token.ended = 1
  }

  function endAll(sessions: unknown[], reason: EndReason) {
    for (const { session } of sessions as { session: string }[]) {
      end(session)
      for (const listener of endListeners) listener(session, reason)
    }
  }

  return {
    find,
    end,
    /** Ends the user's sign-ins, except the one given, and tells them why. */
    endOthers: (userId: string, reason: EndReason, kept = '') =>
      endAll(selectSessions.all(userId, kept), reason),
    /** One sign-in a user and program: a new one ends the one before. */
    open({ userId, platformType, isShared = false }: SignIn): TokenPair {
      if (!isShared) endAll(selectReplaced.all(userId, platformType), 'CK0001')
      const session = randomUUID()
      const time = Date.now()
      insertSignIn.run({ session, userId, platformType, isShared: Number(isShared), time })
      return issuePair(session, userId)
    },
    renew: (token: Token): TokenPair => issuePair(token.session, token.userId),
    isLive: (token: Token | undefined): token is Token =>
      token !== undefined && !token.ended && token.expires > Date.now(),
    /** Makes every access token expire now, for demonstrations of the refresh. */
    expireAccessTokens() {
      for (const token of known.values()) if (token.kind === 'access') token.expires = 0
      storage.prepare("UPDATE token SET expires = 0 WHERE kind = 'access'").run()
    },
    onEnd(listener: (session: string, reason: EndReason) => void) {
      endListeners.add(listener)
    },
  }
}
