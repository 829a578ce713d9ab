import { once } from "node:events";
import { extname, join } from "node:path";
import { Worker } from "node:worker_threads";
import { getInjectable } from "#core/container/injectable.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import type { ChartsOfRepository } from "./parse-index.ts";

// The build puts the bundle of the worker beside that of main.
const workerFile = join(import.meta.dirname, `index-worker${extname(import.meta.filename)}`);

const readInWorker = withTryForResult(async (path: string) => {
  const worker = new Worker(workerFile, { workerData: path });

  try {
    const [charts] = await once(worker, "message");

    return charts as ChartsOfRepository;
  } finally {
    void worker.terminate();
  }
});

/** Reads the index of a repository without keeping main from its other work. */
export const readIndexInjectable = getInjectable({
  id: "read-helm-index",
  causesSideEffects: true,
  instantiate: () => {
    const underWay = new Map<string, ReturnType<typeof readInWorker>>();

    return (path: string) =>
      getOrInsertWith(underWay, path, () =>
        readInWorker(path).finally(() => underWay.delete(path)),
      );
  },
});
