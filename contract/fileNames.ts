/** What an address has behind an extension. Any other question mark belongs to a title. */
const QUERY = /(?<=\.[a-z]\w*)\?(?:[\w.-]+=.*|[^.]*)$/is

/** The folders of a path or an address. A title may have a slash, too, but doesn't begin like these. */
const FOLDERS = /^(?:[a-z][\w+.-]*:|\.{0,2})[/\\](?:.*[/\\])?/is

/**
 * What is left of a proposed name when it can lead nowhere but into the chosen folder: no path, no query, and
 * nothing that a file system reads in a way of its own. It may be empty.
 */
export const baseNameOf = (proposed: string) =>
  proposed
    .replace(QUERY, '')
    .replace(FOLDERS, '')
    .replace(/[/\\?:*"<>|\p{Cc}\p{Cf}]/gu, '_')
    .replace(/^\s+|[\s.]+$/g, '')

/** A file's or folder's own name: nothing that leads elsewhere. */
export const isPlainName = (name: unknown): name is string =>
  typeof name === 'string' && !/^\.{0,2}$|[/\\]/.test(name)
