import { createAbortError } from "#core/utilities/errors/errors.ts";

/** Says why it was aborted. */
export const createErrorOfAbort = (signal: AbortSignal): Error =>
  Object.assign(createAbortError(), { cause: signal.reason });
