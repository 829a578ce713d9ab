import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  ostrelResourcesDirInjectable,
  platformInjectionToken,
  processArchInjectable,
} from "#core/platform/contracts.ts";
import { getCliPathInjectionToken } from "./contracts.ts";
import { getCliProgram } from "./places.ts";

export const getCliPathInjectable = getInjectable({
  id: "get-cli-path",
  injectionToken: getCliPathInjectionToken,
  instantiate: (di) => {
    const program = getCliProgram(
      di.inject(platformInjectionToken),
      di.inject(processArchInjectable),
    );
    const path = di.inject(joinPathsInjectionToken)(
      di.inject(ostrelResourcesDirInjectable),
      program,
    );

    return async () => path;
  },
});
