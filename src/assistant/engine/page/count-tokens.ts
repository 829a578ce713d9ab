/*
 * Counts tokens in a worker that is started on demand and then kept for later texts. Each call
 * queues a promise and posts its text, and each answer settles the oldest promise in the queue.
 */
import { provide } from "#core/container/injectable.ts";
import { countTokensInjectionToken } from "../contracts.ts";
import { createTokenCounter } from "./workers.ts";

/** Counts beside the window, which begins with the first text. */
export const countTokensInjectable = provide(countTokensInjectionToken, () => {
  let worker: Worker | undefined;
  const waiting: PromiseWithResolvers<number>[] = [];

  const start = () => {
    const counter = createTokenCounter();

    // It answers in the order of the texts.
    counter.addEventListener("message", ({ data }) => waiting.shift()?.resolve(data));
    counter.addEventListener("error", ({ message }) => {
      // After an error the order of answers can't be relied on, so the worker is dropped and
      // everything waiting is rejected. The next text starts a new worker with an empty queue.
      counter.terminate();
      worker = undefined;

      for (const { reject } of waiting.splice(0)) {
        reject(new Error(`The tokens of a text could not be counted: ${message}`));
      }
    });

    return counter;
  };

  return (text) => {
    const answer = Promise.withResolvers<number>();
    // Queued before the text is posted, since an answer carries no id and is matched by its place
    // alone.
    waiting.push(answer);
    worker ??= start();
    worker.postMessage(text);

    return answer.promise;
  };
});
