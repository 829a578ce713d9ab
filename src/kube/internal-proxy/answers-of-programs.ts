/** In milliseconds. Prometheus itself gives a query up after two minutes. */
const longestAnswer = 120_000;

/** A program in a cluster may be anybody's, and never come to an end. */
export const withinDeadline = (init: RequestInit = {}): RequestInit => ({
  ...init,
  signal: AbortSignal.any([
    ...(init.signal ? [init.signal] : []),
    AbortSignal.timeout(longestAnswer),
  ]),
});
