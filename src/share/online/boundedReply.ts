/** Far more than any service has to say. */
const LONGEST = 16 * 1024 ** 2

/** Reading the reply fails when it doesn't come to an end: it would fill the memory. */
export function boundedReply(reply: Response) {
  let length = 0
  const bounded = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(chunk, controller) {
      length += chunk.length
      if (length > LONGEST) controller.error(new Error('The reply is too long.'))
      else controller.enqueue(chunk)
    }
  })
  return new Response(reply.body?.pipeThrough(bounded), reply)
}
