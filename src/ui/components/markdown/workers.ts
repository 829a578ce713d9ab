// The build turns this address into that of the worker's bundle.

export const createMarkdownWorker = (): Worker =>
  new Worker(new URL("./markdown.worker.ts", import.meta.url), { type: "module" });
