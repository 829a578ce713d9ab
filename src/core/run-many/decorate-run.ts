import type { RunDecorator } from "./contracts.ts";

/** The function with all decorators around it, the last one outermost. */
export const decorateRun = <Run extends (parameter: never) => unknown>(
  run: Run,
  decorators: readonly RunDecorator[],
): Run =>
  decorators.reduce(
    (decorated, decorator) => decorator(decorated),
    run as unknown as ReturnType<RunDecorator>,
  ) as unknown as Run;
