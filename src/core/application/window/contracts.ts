import { getInjectable2 } from "#core/container/injectable.ts";

/** The environment of main, for the programs that a window has it run. Empty until the window starts. */
export const processEnvironmentInjectable = getInjectable2({
  id: "process-environment-of-window",
  instantiate: () => (): Record<string, string> => ({}),
});
