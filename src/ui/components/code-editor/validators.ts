/*
 * Checks texts in a worker that is started by the first check and kept for later ones. Answers
 * find their caller by number, so checks may overlap; a language without a validator counts as
 * faultless.
 */
import { createYamlWorker } from "./workers.ts";

type Answer = { readonly id: number; readonly error?: string };

let worker: Worker | undefined;
let lastId = 0;
const pending = new Map<number, (error: string | undefined) => void>();

const validateYaml = (text: string): Promise<string | undefined> => {
  if (!worker) {
    worker = createYamlWorker();
    worker.addEventListener("message", ({ data: { id, error } }: MessageEvent<Answer>) => {
      pending.get(id)?.(error);
      pending.delete(id);
    });
  }

  const id = ++lastId;
  // The answer arrives as a later event, so the promise below is registered in time.
  worker.postMessage({ id, text });

  return new Promise((resolve) => pending.set(id, resolve));
};

const validators: Readonly<Record<string, typeof validateYaml>> = { yaml: validateYaml };

/** The first fault of a text in a language, if there is any. */
export const validateText = (language: string, text: string): Promise<string | undefined> =>
  validators[language]?.(text) ?? Promise.resolve(undefined);
