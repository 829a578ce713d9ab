/*
 * Carries the preferred time zone over to `timeZoneOfDates`, once before the frame starts and
 * again after each change of the preference. It becomes `undefined` when the choice equals the
 * computer's own zone or names none that `Intl` knows.
 */
import { autorun, runInAction } from "mobx";
import { beforeFrameStartsSecondInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { currentTimezoneInjectable } from "#core/platform/contracts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { timeZoneOfDates } from "#core/utilities/texts/dates.ts";
import { localeTimezoneInjectable } from "#settings/user-preferences/contracts.ts";

/** Whoever writes his preferences by hand may name one that isn't there. */
const isTimeZone = (timeZone: string) =>
  withTryForResult(() => new Intl.DateTimeFormat(undefined, { timeZone }))().isOk;

export const followTimeZoneInjectable = getInjectable({
  id: "follow-time-zone",
  injectionToken: beforeFrameStartsSecondInjectionToken,
  instantiate: (di) => {
    const timeZone = di.inject(localeTimezoneInjectable);
    const ownTimeZone = di.inject(currentTimezoneInjectable);

    return {
      run: () => {
        autorun(() => {
          const chosen = timeZone.get();
          // Comparing comes first, so the computer's own zone costs no formatter. For a name like
          // "Mars/Base" the constructor throws, `isTimeZone` gives false, and `undefined` is set.
          runInAction(() =>
            timeZoneOfDates.set(chosen !== ownTimeZone && isTimeZone(chosen) ? chosen : undefined),
          );
        });
      },
    };
  },
});
