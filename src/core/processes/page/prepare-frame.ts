import {
  beforeFrameStartsFirstInjectionToken,
  beforeFrameStartsSecondInjectionToken,
  onLoadOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { runManyInjectionToken } from "#core/run-many/contracts.ts";

/** The user interface is first drawn when the application has loaded, so all it needs is there by then. */
export const prepareFrameInjectable = getInjectable({
  id: "prepare-frame",
  injectionToken: onLoadOfApplicationInjectionToken,
  instantiate: (di) => {
    const runMany = di.inject(runManyInjectionToken);
    const runFirst = runMany(beforeFrameStartsFirstInjectionToken);
    const runSecond = runMany(beforeFrameStartsSecondInjectionToken);

    return {
      run: async () => {
        await runFirst();
        await runSecond();
      },
    };
  },
});
