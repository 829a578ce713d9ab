import { reaction, runInAction } from "mobx";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { closeAllNotificationsInjectionToken } from "#core/notifications/contracts.ts";
import { historyItemsInjectionToken } from "#workspace/navigation/history/contracts.ts";

/** Where a user has been, and what he was told, is not for the one who signs in after him. */
export const forgettingOfSignedOutUser = getInstantInjectableBunch({
  id: "forget-signed-out-user",
  run: {
    consumptions: [
      closeAllNotificationsInjectionToken,
      historyItemsInjectionToken,
      ostrelIdUserIdInjectionToken,
    ],
    instantiate: (di) => () => () =>
      reaction(
        () => di.inject(ostrelIdUserIdInjectionToken)().get(),
        (_userId, before) => {
          if (before !== undefined) {
            runInAction(() => di.inject(historyItemsInjectionToken)().clear());
            di.injectMaybe(closeAllNotificationsInjectionToken)()?.();
          }
        },
      ),
  },
});
