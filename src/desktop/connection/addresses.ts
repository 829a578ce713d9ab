/** Where a page finds its connection to the main process, on the host it came from. */
export const connectionPath = "/desktop/connection";
export const synchronousRequestPath = "/desktop/synchronous-request";

/** The header that carries a page's key with a synchronous request. */
export const pageKeyHeader = "ostrel-page-key";

/** The event in which main gives the main frame of a window its key, as soon as its document stands. */
export const pageKeyEvent = "ostrel-page-key";

/**
 * The browser leaves no more than 256 requests open at a host, over all windows. What stays open is asked of
 * these below our own, so that it holds up nothing else.
 */
export const hostsForStreams: readonly string[] = Array.from(
  { length: 8 },
  (_, index) => `streams-${index}`,
);
