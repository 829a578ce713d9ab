/*
 * Connects the marketplace to the start of the application window. One part is about regular
 * update checks, the other teaches the protocol routers to open the details of an extension that a
 * link names.
 */
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { setControlledIntervalInjectionToken } from "#core/timers/contracts.ts";
import { ostrelProtocolRouterInjectionToken } from "#shell/url-router/contracts.ts";
import { publicExtensionDeepLinkPath } from "../contracts.ts";
import { openDetailsOfPublicExtensionInjectable } from "./opening-details.ts";
import { publicExtensionUpdatesInjectable } from "./updates.ts";

/**
 * In milliseconds: 6 × 60 × 60,000 = 21,600,000.
 */
const sixHours = 6 * 60 * 60_000;

export const checkForUpdatesRegularlyInjectableBunch = getInstantInjectableBunch({
  id: "check-for-public-extension-updates-regularly",
  windows: ["application"],
  run: {
    consumptions: [setControlledIntervalInjectionToken],
    instantiate: (di) => () => () => {
      const { checkAll } = di.inject(publicExtensionUpdatesInjectable)();
      void checkAll();

      return di.inject(setControlledIntervalInjectionToken)()(() => void checkAll(), sixHours);
    },
  },
});

/** "ostrel://app/open/extension?name=pod-notes" */
export const openLinksToExtensionsInjectable = getInjectable({
  id: "open-links-to-extensions",
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => ({
    // Runs before the application is loading, so the handlers are in place by the time the page
    // is. The details are looked up when a link arrives, not when the handler is added.
    run: () => {
      for (const router of di.injectMany(ostrelProtocolRouterInjectionToken)) {
        router.addInternalHandler(publicExtensionDeepLinkPath, ({ search: { name } }) => {
          // A link with a missing or empty name is ignored. Opening is not waited for, so the
          // router is not held up.
          if (name) {
            void di.inject(openDetailsOfPublicExtensionInjectable)({ name, uiOrigin: "link" });
          }
        });
      }
    },
  }),
});
