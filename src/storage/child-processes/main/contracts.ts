import { getServiceInjectionToken } from "#core/container/injection-token.ts";

/** Ends a program with all that it has started, whether they want to or not. Also as the application ends. */
export const endProgramTreeInjectionToken =
  getServiceInjectionToken<(processId: number | undefined) => void>("end-program-tree");
