// Systems whose paths have no slashes ask for files themselves.

export const parentOf = (path: string) => path.replace(/\/+[^/]*\/*$/, '') || '/'

export const nameIn = (path: string) => path.replace(/.*\//s, '')

/** What the user means by a name: a path of its own, or a file of the folder. */
export const pathIn = (folder: string, name: string) =>
  name.startsWith('/') ? name : `${folder.replace(/\/$/, '')}/${name}`

const ending = /\.\w{1,5}$/

/** A name without an ending gets that of the proposed one, so that what it would replace is known. */
export const withEnding = (name: string, proposed: string) =>
  ending.test(name) ? name : name + (ending.exec(proposed)?.[0] ?? '')
