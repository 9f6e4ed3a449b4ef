/** A character, such as a code begins with. With a control key it would be a command. */
export const isTyped = ({ key, ctrlKey, altKey, metaKey }: KeyboardEvent) =>
  /^\S$/.test(key) && !ctrlKey && !altKey && !metaKey
