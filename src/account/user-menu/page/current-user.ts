import { observable, reaction, runInAction } from "mobx";
import {
  fetchUserInformationInjectionToken,
  onAuthenticatedInjectionToken,
  ostrelIdUserIdInjectionToken,
  type PlatformUser,
} from "#core/account/contracts.ts";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";

/** The platform's facts about the signed-in user, once it has told them. */
export const currentUserInfoStateInjectable = make("current-user-info-state", () =>
  observable.box<PlatformUser | undefined>(undefined, { deep: false }),
);

export const fetchUserOnAuthenticatedInjectable = getInjectable({
  id: "fetch-user-on-authenticated",
  injectionToken: onAuthenticatedInjectionToken,
  instantiate: (di) => async () => {
    const user = await di.inject(fetchUserInformationInjectionToken)();

    if (user.isOk) {
      runInAction(() => di.inject(currentUserInfoStateInjectable).set(user.value));
    }
  },
});

/** Forgets what the platform has told as soon as another user is signed in, who must not look like the one before. */
export const forgetOtherUserInjectable = getInjectable({
  id: "forget-other-user",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: () => {
      const userId = di.inject(ostrelIdUserIdInjectionToken);
      const state = di.inject(currentUserInfoStateInjectable);
      reaction(
        () => userId.get(),
        () => state.set(undefined),
      );
    },
  }),
});
