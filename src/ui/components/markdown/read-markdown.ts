import { Mutex, withTimeout } from "es-toolkit";
import type { Root } from "hast";
import { createMarkdownWorker } from "./workers.ts";

/** In milliseconds. A text that takes longer is meant to. */
const longestReading = 1_000;

const turns = new Mutex();
let current: Worker | undefined;

const getAnswer = (worker: Worker) =>
  new Promise<MessageEvent>((resolve, reject) => {
    worker.onmessage = resolve;
    worker.onerror = reject;
  });

const startWorker = async () => {
  const worker = createMarkdownWorker();
  await getAnswer(worker);

  return worker;
};

export type MarkdownToRead = {
  readonly text: string;
  /** Reads HTML in it as such, as far as that only shows something. Otherwise it stays text. */
  readonly withHtml: boolean;
};

/** Reads a text beside the page's own thread. Gives nothing for one that can't be read in time. */
export const readMarkdown = async (text: MarkdownToRead): Promise<Root | undefined> => {
  await turns.acquire();

  try {
    current ??= await startWorker();
    current.postMessage(text);
    const { data } = await withTimeout(() => getAnswer(current as Worker), longestReading);

    return data;
  } catch {
    current?.terminate();
    current = undefined;

    return undefined;
  } finally {
    turns.release();
  }
};
