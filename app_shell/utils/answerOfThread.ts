/** The first message of a thread, or the error that it ends with. */
export const answerOfThread = <Answer>(thread: Worker) =>
  new Promise<Answer>((resolve, reject) => {
    thread.addEventListener('message', ({ data }: MessageEvent<Answer>) => resolve(data))
    thread.addEventListener('error', ({ message }) => reject(new Error(message)))
  })
