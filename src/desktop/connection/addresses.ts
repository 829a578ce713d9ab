/** Where a page finds its connection to the main process, on the host it came from. */
export const connectionPath = "/desktop/connection";
export const synchronousRequestPath = "/desktop/synchronous-request";

/** The header that carries a page's key with a synchronous request. */
export const pageKeyHeader = "ostrel-page-key";

/** Where the main frame of a window finds its key when it starts; it removes it at once. */
export const pageKeyName = "ostrelPageKey";
