/*
 * Reads the signed-in user's name anew at each call and asks for that user's record.
 */
import {
  fetchUserInformationInjectionToken,
  ostrelIdPreferredUsernameInjectionToken,
} from "#core/account/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { getUserInjectionToken } from "../contracts.ts";

export const fetchUserInformationInjectable = provide(
  fetchUserInformationInjectionToken,
  (di) => async () => {
    const username = di.inject(ostrelIdPreferredUsernameInjectionToken).get();

    // Without a name, be it undefined or empty, nothing is asked and the caller gets an error
    // result.
    return username
      ? withTryForResult(di.inject(getUserInjectionToken))({ username })
      : result.error(new Error("No username found"));
  },
);
