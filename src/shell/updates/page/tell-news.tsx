/*
 * Follows the update news as a reactive value and turns each state of it into at most one
 * notification. The value begins as news without content, so nothing is shown until the channel
 * delivers something. A MobX reaction ties the two together, and its disposer is returned to
 * whoever runs the instant.
 */
import { reaction } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showInfoNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import { Div } from "#ui/elements/elements.ts";
import { installUpdateInjectable, type UpdateNews, updateNewsChannel } from "../contracts.ts";

/**
 * Has none of the fields that tell looks at, so it falls through all three branches and shows
 * nothing.
 */
const noNews: UpdateNews = { number: 0 };
const untilClosed = { id: "update", timeout: 0 };

/** Tells in the application window what has become of a newer version. */
export const tellUpdateNews = getInstantInjectableBunch({
  id: "tell-update-news",
  windows: ["application"],
  run: {
    consumptions: [
      followComputedChannelInjectionToken,
      showErrorNotificationInjectionToken,
      showInfoNotificationInjectionToken,
    ],
    instantiate: (di) => () => () => {
      const news = di.inject(followComputedChannelInjectionToken)()({
        channel: updateNewsChannel,
        pendingValue: noNews,
      })();
      const install = di.inject(installUpdateInjectable)();
      const showInfo = di.inject(showInfoNotificationInjectionToken)();
      const showError = di.inject(showErrorNotificationInjectionToken)();

      // The order decides when several fields are set: with both readyVersion and failure, only
      // the ready version is told. An empty string counts as not set.
      const tell = ({ readyVersion, failure, returnedFrom }: UpdateNews) => {
        if (readyVersion) {
          showInfo(
            <Div $flex={{ verticalAlign: "center", gap: "s" }}>
              <span>{`Ostrel ${readyVersion} is ready. It starts when you open Ostrel the next time.`}</span>
              <Button $onClick={install}>Restart now</Button>
            </Div>,
            untilClosed,
          );
        } else if (failure) {
          showError(failure, untilClosed);
        } else if (returnedFrom) {
          showError(
            `Ostrel ${returnedFrom} could not open its window, so the version before it is back.`,
            untilClosed,
          );
        }
      };

      // Without fireImmediately, news that is already there when the reaction is made would stay
      // untold until the next change.
      return reaction(() => news.get(), tell, { fireImmediately: true });
    },
  },
});
