/** What is asked for at once goes to `run` as one list; it answers one by one. */
export function together<Item, Answer>(run: (items: Item[]) => Promise<readonly Answer[]>) {
  const waiting: Item[] = []
  let answers: Promise<readonly Answer[]>
  return async (item: Item): Promise<Answer> => {
    const index = waiting.push(item) - 1
    if (!index) answers = Promise.resolve().then(() => run(waiting.splice(0)))
    return (await answers)[index]!
  }
}
