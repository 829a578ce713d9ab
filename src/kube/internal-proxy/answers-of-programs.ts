/** In milliseconds. Prometheus itself gives a query up after two minutes. */
const longestAnswer = 120_000;

/** In bytes. */
const largestAnswer = 64 * 1024 * 1024;

/** A program in a cluster may be anybody's, and answer without an end. */
export const withinDeadline = (init: RequestInit = {}): RequestInit => ({
  ...init,
  signal: AbortSignal.any([
    ...(init.signal ? [init.signal] : []),
    AbortSignal.timeout(longestAnswer),
  ]),
});

/** Reads no more than there may be. */
export const readLimitedText = async ({ body }: Response): Promise<string> => {
  const decoder = new TextDecoder();
  let text = "";
  let size = 0;

  for await (const piece of (body ?? []) as AsyncIterable<Uint8Array>) {
    size += piece.length;

    if (size > largestAnswer) {
      throw new Error("The answer is larger than 64 MB");
    }

    text += decoder.decode(piece, { stream: true });
  }

  return text + decoder.decode();
};
