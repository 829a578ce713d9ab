// The build turns this address into that of the worker's bundle.

export const createTokenCounter = () =>
  new Worker(new URL("./token-counter.worker.ts", import.meta.url), { type: "module" });
