/*
 * Shows a notification when the organisation's policy asks for every extension to be pushed. It
 * watches the observable answer from the application window and hands the policy text to the
 * notifier, if there is one.
 */
import { reaction } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { showInfoNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { pushesEveryExtensionInjectable } from "./governance.ts";

export const pushesEveryExtensionNotificationId = "extension-governance-pushes-every-extension";

export const pushesEveryExtensionWarning =
  "Your organization's extension policy pushes every extension, which Ostrel does not do. No extension is pushed by it.";

export const warnAboutPushingEveryExtensionInjectableBunch = getInstantInjectableBunch({
  id: "extension-governance.warn-about-pushing-every-extension",
  windows: ["application"],
  run: {
    consumptions: [showInfoNotificationInjectionToken],
    instantiate: (di) => () => () => {
      const pushesEvery = di.inject(pushesEveryExtensionInjectable)();
      const show = di.injectMaybe(showInfoNotificationInjectionToken)();

      // The answer may be true before this starts, hence the immediate run. Afterwards it runs
      // only when the answer changes, so a renewed token with the same policy does not notify
      // again. The disposer is returned to the caller.
      return reaction(
        () => pushesEvery.get(),
        (isTrue) =>
          isTrue && show?.(pushesEveryExtensionWarning, { id: pushesEveryExtensionNotificationId }),
        { fireImmediately: true },
      );
    },
  },
});
