import { debounce } from "es-toolkit";

/** In milliseconds. Who types takes less from key to key. */
const pause = 700;

const fields = "input, textarea, [contenteditable], [role=textbox]";

/** Resolves once the user is not typing, so that no key of his lands in what then appears. */
export const untilUserPauses = async (): Promise<void> => {
  if (!document.activeElement?.matches(fields)) {
    return;
  }

  const { promise, resolve } = Promise.withResolvers<void>();
  const listening = new AbortController();
  const wait = debounce(() => resolve(), pause);
  addEventListener("keydown", wait, { capture: true, signal: listening.signal });
  wait();
  await promise;
  listening.abort();
};
