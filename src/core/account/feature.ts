import { computed } from "mobx";
import { getFeature } from "#core/container/features/feature.ts";
import {
  getTestUtilRunnableForOverrides,
  registerDefaultTestDouble,
} from "#core/container/substitutes.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  fetchUserInformationInjectionToken,
  ostrelIdDecodedTokenInjectionToken,
  ostrelIdIsAuthenticatedInjectionToken,
  ostrelIdPreferredUsernameInjectionToken,
  ostrelIdUserIdInjectionToken,
} from "./contracts.ts";

const nothing = () => computed(() => undefined);

/** For features that ask who is signed in. Where they are tried out by themselves, nobody is. */
export const signedInUserFeature = getFeature({
  id: "signed-in-user",
  register: (di) =>
    di.register(
      getTestUtilRunnableForOverrides({
        defaultOverrides: [
          registerDefaultTestDouble(
            ostrelIdIsAuthenticatedInjectionToken,
            () => () => computed(() => false),
          ),
          registerDefaultTestDouble(ostrelIdUserIdInjectionToken, () => nothing),
          registerDefaultTestDouble(ostrelIdPreferredUsernameInjectionToken, () => nothing),
          registerDefaultTestDouble(ostrelIdDecodedTokenInjectionToken, () => nothing),
          registerDefaultTestDouble(
            fetchUserInformationInjectionToken,
            () => () => async () => result.error(new Error("No username found")),
          ),
        ],
      }),
    ),
});
