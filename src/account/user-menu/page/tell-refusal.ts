/*
 * Watches the token store's refusal flag once the application is loaded, and shows a notification
 * when a sign-in ends while the user is at work. The function that closes the last notification is
 * kept between changes, so an outdated one doesn't stay.
 */
import { noop } from "es-toolkit";
import { reaction } from "mobx";
import { authTokenStoreStateInjectionToken } from "#account/contracts.ts";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { showInfoNotificationInjectionToken } from "#core/notifications/contracts.ts";

/** Says once why the user has to sign in again. After a restart the button alone still tells of it. */
export const tellRefusalInjectable = getInjectable({
  id: "tell-refusal-of-refresh-token",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => ({
    run: () => {
      const state = di.inject(authTokenStoreStateInjectionToken);
      let close: () => void = noop;

      reaction(
        () => state.get()?.refreshTokenInvalidGrant,
        (isRefused, wasRefused) => {
          close();

          // Only a change from false to true is news. If the store appears with the flag already
          // set, the change is from undefined to true, and nothing is shown.
          if (isRefused && wasRefused === false) {
            close = di.inject(showInfoNotificationInjectionToken)(
              "Your sign-in to Ostrel ID has ended. Sign in again to see what others share with you.",
              { timeout: 0 },
            );
          }
        },
      );
    },
  }),
});
