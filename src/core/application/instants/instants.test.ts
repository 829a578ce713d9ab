import { setImmediate } from "node:timers/promises";
import { beforeEach, describe, expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { deregisterFeature, registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { startApplicationInjectionToken } from "../contracts.ts";
import { getInstantInjectableBunch } from "./contracts.ts";

describe("an instant", () => {
  let di: Container;
  let events: unknown[];

  beforeEach(() => {
    di = createContainer("some-container");
    registerFeature(di, applicationFeature);
    events = [];
    di.register(
      getInjectable({
        id: "show-error-notification",
        injectionToken: showErrorNotificationInjectionToken,
        instantiate: () => (message) => {
          events.push(message);

          return () => {};
        },
      }),
    );
  });

  const getNews = (getOutcome: () => unknown) =>
    getInstantInjectableBunch({
      id: "news",
      run: {
        // The outer function instantiates. The instant then calls the two inner ones, and takes
        // what the last one returns as its outcome.
        instantiate: () => () => () => {
          events.push("runs");

          return getOutcome();
        },
      },
    });

  const getNewsFeature = (getOutcome: () => unknown) =>
    getFeature({ id: "newspaper", register: (scope) => scope.register(getNews(getOutcome)) });

  it("runs once the application has loaded, and ends with its feature", async () => {
    const feature = getNewsFeature(async () => () => events.push("ends"));
    registerFeature(di, feature);
    expect(events).toEqual([]);

    await di.inject(startApplicationInjectionToken)();
    // The outcome is a promise here, so the instant knows how to end only some microtasks after
    // "runs". Had the feature left before that, "ends" would come too late for the check right
    // after `deregisterFeature`.
    await setImmediate();
    expect(events).toEqual(["runs"]);

    deregisterFeature(di, feature);
    expect(events).toEqual(["runs", "ends"]);
  });

  // The feature leaves while the outcome is pending, so there is nothing to call yet. The instant
  // just notes that it has left, and calls the outcome itself once the promise resolves.
  it("ends what was still starting when its feature left", async () => {
    const { promise, resolve } = Promise.withResolvers<() => void>();
    const feature = getNewsFeature(() => promise);
    await di.inject(startApplicationInjectionToken)();
    registerFeature(di, feature);
    deregisterFeature(di, feature);

    resolve(() => events.push("ends"));
    await setImmediate();
    expect(events).toEqual(["runs", "ends"]);
  });

  it("tells the user of its failure, and who it belongs to", async () => {
    await di.inject(startApplicationInjectionToken)();
    const fail = () => {
      throw new Error("no paper");
    };
    // Registered in the container itself, this instant has no scopes, and its message names none.
    // The one in the feature has the scope "newspaper".
    di.register(getNews(fail));
    registerFeature(di, getNewsFeature(fail));
    await setImmediate();

    // "runs" is written before `getOutcome` throws, so it is there for both instants and has to be
    // filtered out.
    expect(events.filter((event) => event !== "runs")).toEqual([
      'Instant "news" failed: no paper',
      'Instant "news" registered by "newspaper" failed: no paper',
    ]);
  });

  it("tells the user, too, when it does not end well", async () => {
    // Running succeeds here; it is the function for ending that rejects. The first wait lets the
    // instant take hold of that function, the second lets the rejection reach the user.
    const feature = getNewsFeature(() => () => Promise.reject("ink everywhere"));
    await di.inject(startApplicationInjectionToken)();
    registerFeature(di, feature);
    await setImmediate();
    deregisterFeature(di, feature);
    await setImmediate();

    expect(events).toContain('Instant "news" registered by "newspaper" failed: ink everywhere');
  });
});
