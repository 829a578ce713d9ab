/*
 * Tries out a small bookmarks feature across a main process and a window, from typing an address
 * to opening it. The window's component keeps addresses in a persisted array and sends a clicked
 * one through the `open-bookmark` channel. Main's listener hands it to the function that opens
 * links, which the test observes through its override. The features are constants below the test,
 * which works because its body runs only after the whole module has been evaluated.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { useState } from "react";
import { expect, it } from "vitest";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { make } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import {
  getRequestChannel,
  getRequestChannelListenerInjectable,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { Button, Div, Input } from "#ui/elements/elements.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import { getApplicationStubForTesting } from "./application-stub.ts";

// How a feature is tried out as a whole. This one keeps bookmarks in windows, and lets main open them.

it("keeps the bookmarks that a user adds, and opens them", async () => {
  const { mainDi, discover, startApplication, restartApplication } = getApplicationStubForTesting({
    mainFeatures: [bookmarksFeatureForMain],
    rendererFeatures: [bookmarksFeature],
  });
  // Taken from main's container, since it is main that opens the link. The window only sends the
  // request.
  const openLinkInBrowser = mainDi.getOverrideOf(openLinkInBrowserInjectionToken);
  await startApplication();

  await discover.getSingleElement("new-bookmark").type("https://example.com");
  await discover.getSingleElement("add-bookmark").click();
  // Between adding and clicking, so the bookmark found next must come from what was persisted and
  // not from the component's memory.
  await restartApplication();
  await discover.getSingleElement("bookmark", "https://example.com").click();

  expect(openLinkInBrowser).toHaveBeenCalledExactlyOnceWith("https://example.com");
});

/**
 * Both sides use this one channel object: main listens on it and the window sends to it.
 */
const openBookmarkChannel = getRequestChannel<string>("open-bookmark");

const bookmarksFeatureForMain = getFeature({
  id: "bookmarks-for-main",
  register: (di) =>
    di.register(
      getRequestChannelListenerInjectable({
        channel: openBookmarkChannel,
        // The injected function is itself the handler, so the address sent by the window becomes
        // its argument.
        getHandler: (scope) => scope.inject(openLinkInBrowserInjectionToken),
      }),
    ),
  dependencies: [messagingFeature],
});

/**
 * The empty array is the starting value for the state kept under "bookmarks". It is shallow, so
 * MobX observes the list but leaves its entries as they are.
 */
const bookmarksInjectable = make("bookmarks", (di) =>
  di
    .inject(getPersistedInjectionToken)("bookmarks", observable.array<string>([], { deep: false }))
    .promise(),
);

const Bookmarks = getInjectableComponent({
  id: "bookmarks-component",
  injectionToken: reactApplicationChildInjectionToken,
  Component: observer(() => {
    // Read inside an `observer`, so a push to the array draws the list again.
    const bookmarks = useInject(bookmarksInjectable);
    const requestFromChannel = useInject(requestFromChannelInjectionToken);
    // Lives in the component only, so a half-typed address is not persisted as the bookmarks are.
    const [address, setAddress] = useState("");

    return (
      <Div>
        <Input
          data-new-bookmark-test=""
          value={address}
          onChange={({ target }) => setAddress(target.value)}
        />
        <Button
          data-add-bookmark-test=""
          $onClick={() => runInAction(() => bookmarks.push(address))}
        >
          Add
        </Button>
        {bookmarks.map((bookmark) => (
          <Button
            key={bookmark}
            data-bookmark-test={bookmark}
            $onClick={() => requestFromChannel(openBookmarkChannel, bookmark)}
          >
            {bookmark}
          </Button>
        ))}
      </Div>
    );
  }),
});

const bookmarksFeature = getFeature({
  id: "bookmarks",
  register: (di) => di.register(bookmarksInjectable, Bookmarks),
  dependencies: [elementComponentFeature, messagingFeature, persistedStateFeature],
});
